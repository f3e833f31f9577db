import { AccessibilityInfo } from "react-native";

/** Lets a screen reader speak a text that nothing else on the screen announces. */
export function announce(text: string): void {
  AccessibilityInfo.announceForAccessibility(text);
}
