import type { KeyboardEvent as ReactKeyboardEvent } from "react";
import type { GestureResponderEvent } from "react-native";

/** Browsers press real buttons only. Everything else takes Enter and, unless it is a link, the space bar. */
export function pressByKeys(press: (event: GestureResponderEvent) => void): object {
  return {
    tabIndex: 0,
    // Before the drawing library, which knows some of these keys for some roles.
    onKeyDownCapture(event: ReactKeyboardEvent<HTMLElement>) {
      const { key, repeat, target, currentTarget: control } = event;
      const isPress = key === "Enter" || (key === " " && control.role !== "link");
      // What stands within it has keys of its own.
      if (!isPress || target !== control || control instanceof HTMLButtonElement) return;
      // Else the page would scroll.
      event.preventDefault();
      event.stopPropagation();
      if (!repeat) press(event as unknown as GestureResponderEvent);
    },
  };
}

/** A key that is held down presses once, whatever has come to stand under it: a dialog would close before anybody has read it. */
function pressOnce(event: KeyboardEvent): void {
  const { key, repeat, target } = event;
  const isPress = key === "Enter" ? !(target instanceof HTMLTextAreaElement) : key === " " && target instanceof HTMLButtonElement;
  if (!repeat || !isPress) return;
  event.preventDefault();
  event.stopPropagation();
}

globalThis.document?.addEventListener("keydown", pressOnce, true);
