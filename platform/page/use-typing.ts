import { useEffect, useState } from "react";
import { Keyboard } from "react-native";

/** Whether the keyboard stands over the screen. */
export function useTyping(): boolean {
  const [isTyping, setIsTyping] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    const listeners = [Keyboard.addListener("keyboardDidShow", () => setIsTyping(true)), Keyboard.addListener("keyboardDidHide", () => setIsTyping(false))];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, []);
  return isTyping;
}
