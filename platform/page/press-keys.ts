import type { GestureResponderEvent } from "react-native";

/** Properties that let a keyboard do what a tap does. Phones see to that themselves. */
export function pressByKeys(_press: (event: GestureResponderEvent) => void): object {
  return {};
}
