import { useEffect, useState } from "react";
import { Dimensions, Keyboard, type KeyboardEvent, Platform } from "react-native";

/** iPhones tell before the keyboard moves, so that what makes room for it moves along. */
const [COMES, GOES] = Platform.OS === "ios" ? (["keyboardWillShow", "keyboardWillHide"] as const) : (["keyboardDidShow", "keyboardDidHide"] as const);

/** Whether the keyboard stands over the end of the screen. */
export function useTyping(): boolean {
  const [isTyping, setIsTyping] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    // Beside a real keyboard or a scanner an iPhone's stays below the screen. One that floats has no height on Android.
    const look = ({ endCoordinates: { screenY, height } }: KeyboardEvent) => setIsTyping(height > 0 && screenY < Dimensions.get("screen").height);
    const listeners = [Keyboard.addListener(COMES, look), Keyboard.addListener(GOES, () => setIsTyping(false))];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
  return isTyping;
}
