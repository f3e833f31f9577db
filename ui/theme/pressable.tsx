import { type ComponentProps, useImperativeHandle, useRef } from "react";
import { type GestureResponderEvent, Pressable as PlainPressable, type PressableInstance, type PressableStateCallbackType } from "react-native";
import { useDisabledState } from "@/platform/page/disabled-control";
import { isSecondTap } from "@/platform/page/double-tap";
import { pressByKeys } from "@/platform/page/press-keys";
import { useFocusRing } from "./focus-ring";

type PressableProps = Omit<ComponentProps<typeof PlainPressable>, "onFocus" | "onBlur" | "aria-disabled" | "disabled"> & {
  /** It keeps the focus, for which it was pressed, and does nothing. */
  disabled?: boolean;
  /** For what is tapped many times in a row: there the second half of a double tap counts, too. */
  repeats?: boolean;
};

/** A browser would show a press 50 ms later than phones do, which know nothing of this setting. */
const PRESS_AT_ONCE: object = { delayPressIn: 0 };

/** What everything that can be pressed is made of: the focus ring, which the caller's style may move, its keys, and the one rule for double taps. */
export function Pressable({ ref, style, onPress, disabled = false, repeats = false, ...pressable }: PressableProps) {
  const control = useRef<PressableInstance>(null);
  useImperativeHandle(ref, () => control.current!, []);
  const state = useDisabledState(control, disabled);
  const { focusProps, focusStyle } = useFocusRing();
  const styleOf = ({ pressed }: PressableStateCallbackType) => [focusStyle, typeof style === "function" ? style({ pressed: pressed && !disabled }) : style];
  const press = (event: GestureResponderEvent) => {
    const isMeant = !isSecondTap(event.nativeEvent);
    if (!disabled && (isMeant || repeats)) onPress?.(event);
  };
  return <PlainPressable {...PRESS_AT_ONCE} {...pressByKeys(press)} {...pressable} {...state} {...focusProps} ref={control} onPress={press} style={styleOf} />;
}
