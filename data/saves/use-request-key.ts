import { useMemo } from "react";
import { newRequestKey } from "@/api/request-key";

/**
 * The request keys of an open form: the same values go out under the same key while their outcome is unknown, also when other
 * values were sent in between, so that nothing is recorded twice. `settled` says that the values sent last got an answer.
 */
export function useRequestKey(prefix: string): { keyFor: (values?: unknown) => string; settled: () => void } {
  return useMemo(() => requestKeys(prefix), [prefix]);
}

export function requestKeys(prefix: string) {
  const unsettled = new Map<string, string>();
  let last = "";
  return {
    keyFor(values?: unknown): string {
      last = JSON.stringify(values ?? null);
      const key = unsettled.get(last) ?? newRequestKey(prefix);
      unsettled.set(last, key);
      return key;
    },
    settled(): void {
      unsettled.delete(last);
    },
  };
}
