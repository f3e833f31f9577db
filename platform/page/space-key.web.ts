/** Browsers press real buttons only; everything else with a role must listen itself. */
export function pressOnSpace(onPress: (() => void) | undefined): object {
  if (!onPress) return {};
  return {
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== " ") return;
      // Else the page would scroll.
      event.preventDefault();
      if (!event.repeat) onPress();
    },
  };
}
