import { useEffect, useRef, useState } from "react";
import { tellsModalDismissal } from "@/platform/page/modal-dismissal";

/** What a `Modal` takes to tell that it has left the screen. */
export function useModalClosed(visible: boolean, onClosed: (() => void) | undefined): (() => void) | undefined {
  const wasVisible = useRef(visible);
  useEffect(() => {
    const hasClosed = wasVisible.current && !visible;
    wasVisible.current = visible;
    if (hasClosed && !tellsModalDismissal) onClosed?.();
  }, [visible, onClosed]);
  return tellsModalDismissal ? onClosed : undefined;
}

/**
 * A sheet over another one. Where both end together, the outer one must wait until the inner one has left the screen: iOS
 * would take away the inner one only, and the other would stand there for good. `visible` and `onClosed` go to the sheet.
 */
export function useInnerSheet() {
  const [visible, setVisible] = useState(false);
  const onScreen = useRef(false);
  const next = useRef<(() => void) | null>(null);
  return {
    visible,
    open: () => {
      onScreen.current = true;
      setVisible(true);
    },
    close: () => setVisible(false),
    closeThen: (then: () => void) => {
      if (!onScreen.current) return then();
      next.current = then;
      setVisible(false);
    },
    onClosed: () => {
      onScreen.current = false;
      const then = next.current;
      next.current = null;
      then?.();
    },
  };
}
