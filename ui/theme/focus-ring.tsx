import { useMemo, useState } from "react";
import { Pressable, type PressableProps, type PressableStateCallbackType, type ViewStyle } from "react-native";
import { useThemeColors } from "./theme";

type FocusRing = {
  focusProps: { onFocus: (event: FocusEvent) => void; onBlur: () => void };
  focusStyle: ViewStyle | undefined;
};

/**
 * Spread `focusProps` on a pressable and put `focusStyle` last in its styles. The ring covers the control's own border and
 * takes no room, so nothing moves when the focus does.
 */
export function useFocusRing(): FocusRing {
  const { accent } = useThemeColors();
  const [focused, setFocused] = useState(false);
  const focusProps = useMemo(() => ({ onFocus: (event: FocusEvent) => setFocused(wantsRing(event)), onBlur: () => setFocused(false) }), []);
  const focusStyle = useMemo(
    () => (focused ? ({ outlineWidth: 2, outlineStyle: "solid", outlineColor: accent, outlineOffset: -2 } as const) : undefined),
    [focused, accent],
  );
  return { focusProps, focusStyle };
}

type FocusEvent = { target?: unknown } | undefined;

/** A browser also focuses what a finger touches, where a ring would only look like a mistake. */
function wantsRing(event: FocusEvent): boolean {
  const target = event?.target as { matches?: (selector: string) => boolean } | undefined;
  return target?.matches?.(":focus-visible") ?? true;
}

/** Around a control filled in the ring's own colour the ring stands outside, where it can be seen. */
export const ringOutside: ViewStyle = { outlineOffset: 2 };

/** A browser would show a press 50 ms later than phones do, which know nothing of this setting. */
export const pressAtOnce: object = { delayPressIn: 0 };

/** A pressable with the focus ring, for whole rows and text links. Focus and blur handlers of the caller are replaced. */
export function FocusPressable({ style, ...pressable }: PressableProps) {
  const { focusProps, focusStyle } = useFocusRing();
  const styleOf = (state: PressableStateCallbackType) => [typeof style === "function" ? style(state) : style, focusStyle];
  return <Pressable {...pressAtOnce} {...pressable} {...focusProps} style={styleOf} />;
}
