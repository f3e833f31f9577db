import type { ComponentProps } from "react";
import { Pressable as PlainPressable, type PressableStateCallbackType } from "react-native";
import { isSecondTap } from "@/platform/page/double-tap";
import { useFocusRing } from "./focus-ring";

type PressableProps = Omit<ComponentProps<typeof PlainPressable>, "onFocus" | "onBlur"> & {
  /** For what is tapped many times in a row: there the second half of a double tap counts, too. */
  repeats?: boolean;
};

/** A browser would show a press 50 ms later than phones do, which know nothing of this setting. */
const PRESS_AT_ONCE: object = { delayPressIn: 0 };

/** What everything that can be pressed is made of: the focus ring, which the caller's style may move, and the one rule for double taps. */
export function Pressable({ style, onPress, repeats = false, ...pressable }: PressableProps) {
  const { focusProps, focusStyle } = useFocusRing();
  const styleOf = (state: PressableStateCallbackType) => [focusStyle, typeof style === "function" ? style(state) : style];
  const press: PressableProps["onPress"] = (event) => {
    const isMeant = !isSecondTap(event.nativeEvent);
    if (isMeant || repeats) onPress?.(event);
  };
  return <PlainPressable {...PRESS_AT_ONCE} {...pressable} {...focusProps} onPress={press} style={styleOf} />;
}
