import { type RefObject, useLayoutEffect, useRef } from "react";

/** Lets a function that never changes reach the value of the newest drawing. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  }, [value]);
  return latest;
}
