import { type ComponentProps, useState } from "react";
import { Modal as NativeModal } from "react-native";
import { LayerTurns, useTurn } from "./layer-turns";
import { tellsModalDismissal } from "./modal-dismissal";

/**
 * A layer over the whole application, which takes all below it out of reach. On iPhones one over another that is taken away, not
 * closed, goes without movement: where both go at once, the lower one would otherwise stay and take every touch.
 */
export function Modal({ visible: isWanted = true, animationType, onShow, onDismiss, children, ...layer }: ComponentProps<typeof NativeModal>) {
  const { mayShow, isOverAnother, above } = useTurn(isWanted);
  const visible = isWanted && mayShow;
  const [isThere, setIsThere] = useState(false);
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
