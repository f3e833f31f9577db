import { createContext, type RefObject, use, useEffect, useRef } from "react";

/** False in a sheet that is closing: it is still drawn for a moment, but nobody can read it any more. */
export const IsOpenContext = createContext(true);

/** For what comes late: whether the component is still there. */
export function useIsShown(): RefObject<boolean> {
  const isOpen = use(IsOpenContext);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = isOpen;
    return () => {
      isShown.current = false;
    };
  }, [isOpen]);
  return isShown;
}
