import { useMemo, useState } from "react";
import type { ViewStyle } from "react-native";
import { useThemeColors } from "./theme";

type FocusRing = {
  focusProps: { onFocus: (event: FocusEvent) => void; onBlur: () => void };
  focusStyle: ViewStyle | undefined;
  /**
   * For a search's `selectTextOnFocus`: the next text takes the place of the last one, and a second tap sets the cursor. It ends with
   * the entry, since Android selects anew as soon as the box changes its size, which would lose the first letter typed.
   */
  selectsOnEntry: boolean;
};

/**
 * Spread `focusProps` on a control and put `focusStyle` in its styles. The ring covers the control's own border and takes no
 * room, so nothing moves when the focus does.
 */
export function useFocusRing(): FocusRing {
  const { accent } = useThemeColors();
  const [focused, setFocused] = useState(false);
  const focusProps = useMemo(() => ({ onFocus: (event: FocusEvent) => setFocused(wantsRing(event)), onBlur: () => setFocused(false) }), []);
  const focusStyle = useMemo(
    () => (focused ? ({ outlineWidth: 2, outlineStyle: "solid", outlineColor: accent, outlineOffset: -2 } as const) : undefined),
    [focused, accent],
  );
  return { focusProps, focusStyle, selectsOnEntry: !focused };
}

type FocusEvent = { target?: unknown } | undefined;

/** A browser also focuses what a finger touches, where a ring would only look like a mistake. */
function wantsRing(event: FocusEvent): boolean {
  const target = event?.target as { matches?: (selector: string) => boolean } | undefined;
  return target?.matches?.(":focus-visible") ?? true;
}

/** Around a control filled in the ring's own colour the ring stands outside, where it can be seen. */
export const ringOutside: ViewStyle = { outlineOffset: 2 };
