import { AccessibilityInfo } from "react-native";

/** Lets a screen reader speak a text that nothing else on the screen announces. On iPhones it waits for its turn: the next one would cut it off. */
export function announce(text: string): void {
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}
