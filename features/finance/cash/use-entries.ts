import { useCallback, useState } from "react";

/** What stands in a form: `change` takes the fields that are other now, `clear` goes back to how it began. */
export function useEntries<Entries extends object>(first: Entries) {
  const [initial] = useState(first);
  const [entries, setEntries] = useState(first);
  const change = useCallback((part: Partial<Entries>) => setEntries((before) => ({ ...before, ...part })), []);
  const clear = useCallback((part: Partial<Entries> = {}) => setEntries({ ...initial, ...part }), [initial]);
  return { entries, change, clear };
}
