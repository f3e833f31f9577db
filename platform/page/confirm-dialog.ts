import { Alert } from "react-native";
import type { ConfirmDialogOptions } from "./confirm-dialog-options";
import { noteDialogClosed } from "./double-tap";

export type { ConfirmDialogOptions };

/** Asks in the system's own dialog; true when the confirming button was chosen. It outlives the screen that opened it. */
export function confirmDialog({ title, message, confirmLabel, cancelLabel, destructive }: ConfirmDialogOptions): Promise<boolean> {
  return new Promise((answer) => {
    const resolve = (isConfirmed: boolean) => {
      noteDialogClosed();
      answer(isConfirmed);
    };
    const confirm = { text: confirmLabel, style: destructive ? ("destructive" as const) : ("default" as const), onPress: () => resolve(true) };
    const cancel = { text: cancelLabel, style: "cancel" as const, onPress: () => resolve(false) };
    Alert.alert(title, message, cancelLabel ? [cancel, confirm] : [confirm], { cancelable: true, onDismiss: () => resolve(false) });
  });
}
