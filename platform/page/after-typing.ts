import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";

/**
 * For what acts on typed texts. A busy phone hands over the last key and the tap or Enter that followed it in one go, and the
 * act would still see the text without that key. So it waits until everything has been drawn anew.
 */
export function useAfterTyping(act: () => void): () => void {
  const latest = useRef(act);
  const isAsked = useRef(false);
  const [asked, setAsked] = useState(0);
  const [drawn, setDrawn] = useState(0);
  useLayoutEffect(() => {
    latest.current = act;
  }, [act]);
  // What was pressed while another screen came in front is not meant any more when this one is back.
  useLayoutEffect(() => {
    isAsked.current = false;
  }, []);
  // A bar that stays in view is drawn once more after the screen that it belongs to.
  useEffect(() => setDrawn(asked), [asked]);
  useEffect(() => {
    // A screen that comes back into view runs its effects again.
    if (drawn === 0 || !isAsked.current) return;
    isAsked.current = false;
    latest.current();
  }, [drawn]);
  return useCallback(() => {
    isAsked.current = true;
    setAsked((count) => count + 1);
  }, []);
}
