import { type ComponentProps, useEffect } from "react";
import { type GestureResponderEvent, Modal as NativeModal } from "react-native";
import { DOUBLE_TAP_MS } from "./double-tap";

let changedAt = 0;
let lastTap = { pageX: 0, pageY: 0 };
const FINGER = 44;

/** For the view around everything: just after a layer has come or gone, a tap at the same place is the second half of the one that did it. */
export const secondTapGuard = {
  onStartShouldSetResponderCapture: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
    const isSamePlace = Math.hypot(pageX - lastTap.pageX, pageY - lastTap.pageY) < FINGER;
    lastTap = { pageX, pageY };
    return isSamePlace && Date.now() - changedAt < DOUBLE_TAP_MS;
  },
};

/** A layer over the whole application, which takes all below it out of reach. */
export function Modal(props: ComponentProps<typeof NativeModal>) {
  const { visible } = props;
  useEffect(() => {
    if (!visible) return;
    const note = () => {
      changedAt = Date.now();
    };
    note();
    return note;
  }, [visible]);
  return <NativeModal {...props} />;
}
