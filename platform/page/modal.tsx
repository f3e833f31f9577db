import { type ComponentProps, useEffect, useState } from "react";
import { type GestureResponderEvent, Modal as NativeModal } from "react-native";
import { DOUBLE_TAP_MS } from "./double-tap";
import { LayerTurns, useTurn } from "./layer-turns";
import { tellsModalDismissal } from "./modal-dismissal";

let changedAt = 0;
let dialogClosedAt = 0;
let lastTap = { pageX: 0, pageY: 0 };
const FINGER = 44;

/** For the view around everything: just after a layer or screen has come or gone, a tap at the same place is the second half of the one that did it. */
export const secondTapGuard = {
  onStartShouldSetResponderCapture: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
    const isSamePlace = Math.hypot(pageX - lastTap.pageX, pageY - lastTap.pageY) < FINGER;
    lastTap = { pageX, pageY };
    return Date.now() - (isSamePlace ? Math.max(changedAt, dialogClosedAt) : dialogClosedAt) < DOUBLE_TAP_MS;
  },
};

/** To be called as soon as another screen is drawn. A busy phone hands the second tap to the one before, which would open it twice. */
export function noteNewScreen(): void {
  changedAt = Date.now();
}

/** To be called when a dialog of the system has gone. Nobody here knows where the tap was that closed it, so none counts for a moment. */
export function noteDialogClosed(): void {
  dialogClosedAt = Date.now();
}

/**
 * A layer over the whole application, which takes all below it out of reach. On iPhones one over another that is taken away, not
 * closed, goes without movement: where both go at once, the lower one would otherwise stay and take every touch.
 */
export function Modal({ visible: isWanted = true, animationType, onShow, onDismiss, children, ...layer }: ComponentProps<typeof NativeModal>) {
  const { mayShow, isOverAnother, above } = useTurn(isWanted);
  const visible = isWanted && mayShow;
  const [isThere, setIsThere] = useState(false);
  useEffect(() => {
    if (!visible) return;
    noteNewScreen();
    return noteNewScreen;
  }, [visible]);
  return (
    <NativeModal
      {...layer}
      visible={visible}
      animationType={tellsModalDismissal && isOverAnother && isThere && visible ? "none" : animationType}
      onShow={(event) => {
        setIsThere(true);
        onShow?.(event);
      }}
      onDismiss={() => {
        setIsThere(false);
        onDismiss?.();
      }}
    >
      <LayerTurns value={above}>{children}</LayerTurns>
    </NativeModal>
  );
}
