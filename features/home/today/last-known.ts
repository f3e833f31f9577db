import { useState } from "react";

/** While something is read again for other keys, what was read before stands, so that the screen keeps its place. */
export function useLastKnown<Value>(read: Value | null, isLoading: boolean): Value | null {
  const [last, setLast] = useState(read);
  if (read !== null && read !== last) setLast(read);
  return read ?? (isLoading ? last : null);
}
