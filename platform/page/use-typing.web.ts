import { useEffect, useState } from "react";

/** As in `use-typing.ts`; a browser tells nothing of its keyboard, which comes and goes with the focus of an input. */
export function useTyping(): boolean {
  const [isTyping, setIsTyping] = useState(false);
  useEffect(() => {
    const look = () => setIsTyping(document.activeElement?.matches("input, textarea") ?? false);
    document.addEventListener("focusin", look);
    document.addEventListener("focusout", look);
    return () => {
      document.removeEventListener("focusin", look);
      document.removeEventListener("focusout", look);
    };
  }, []);
  return isTyping;
}
