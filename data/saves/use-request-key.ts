import { useMemo, useRef } from "react";
import { newRequestKey } from "@/api/request-key";

type Held = { key: string; values: string };

/**
 * The request key of an open form: the same one while the outcome of its request is unknown, so that sending the same
 * values again cannot record twice. Other values are another request.
 */
export function useRequestKey(prefix: string): { keyFor: (values?: unknown) => string; settled: () => void } {
  const held = useRef<Held | null>(null);
  return useMemo(
    () => ({
      keyFor(values) {
        const text = JSON.stringify(values ?? null);
        if (held.current?.values !== text) held.current = { key: newRequestKey(prefix), values: text };
        return held.current.key;
      },
      settled() {
        held.current = null;
      },
    }),
    [prefix],
  );
}
