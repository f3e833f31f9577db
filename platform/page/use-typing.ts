import { useEffect, useState } from "react";
import { Dimensions, Keyboard, type KeyboardEvent, Platform } from "react-native";

/** iPhones tell before the keyboard moves, so that what makes room for it moves along. */
const [COMES, GOES] = Platform.OS === "ios" ? (["keyboardWillShow", "keyboardWillHide"] as const) : (["keyboardDidShow", "keyboardDidHide"] as const);

/** Whether the keyboard stands over the screen. */
export function useTyping(): boolean {
  const [isTyping, setIsTyping] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    // Beside a scanner or another real keyboard, iPhones may show one that stays below the screen.
    const look = ({ endCoordinates }: KeyboardEvent) => setIsTyping(endCoordinates.screenY < Dimensions.get("screen").height);
    const listeners = [Keyboard.addListener(COMES, look), Keyboard.addListener(GOES, () => setIsTyping(false))];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
  return isTyping;
}
