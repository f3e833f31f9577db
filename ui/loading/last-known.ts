import { useState } from "react";

/** What was read last stands in for a read that has brought nothing, for as long as it may: the screen then keeps its place. */
export function useLastKnown<Value>(read: Value | null, mayStandIn: boolean): Value | null {
  const [last, setLast] = useState(read);
  if (read !== null && read !== last) setLast(read);
  return read ?? (mayStandIn ? last : null);
}
