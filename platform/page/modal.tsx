import { type ComponentProps, useEffect, useRef } from "react";
import { Modal as NativeModal, StyleSheet, View } from "react-native";
import { DOUBLE_TAP_MS } from "./double-tap";

/** A layer over the whole application, which takes all below it out of reach. The second half of the tap that opened it presses nothing in it. */
export function Modal({ children, ...modal }: ComponentProps<typeof NativeModal>) {
  const { visible } = modal;
  const openedAt = useRef(0);
  useEffect(() => {
    if (visible) openedAt.current = Date.now();
  }, [visible]);
  return (
    <NativeModal {...modal}>
      <View style={styles.all} onStartShouldSetResponderCapture={() => Date.now() - openedAt.current < DOUBLE_TAP_MS}>
        {children}
      </View>
    </NativeModal>
  );
}

const styles = StyleSheet.create({ all: { flex: 1 } });
