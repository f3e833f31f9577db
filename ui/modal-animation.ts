import { useEffect, useState } from "react";
import { AccessibilityInfo } from "react-native";

/** How a sheet comes in: as asked, or without movement for people who prefer that. */
export function useModalAnimation(animation: "slide" | "fade"): "slide" | "fade" | "none" {
  const [reduced, setReduced] = useState(false);
  useEffect(() => {
    let mounted = true;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (enabled) => mounted && setReduced(enabled),
      () => {},
    );
    const subscription = AccessibilityInfo.addEventListener("reduceMotionChanged", setReduced);
    return () => {
      mounted = false;
      subscription?.remove();
    };
  }, []);
  return reduced ? "none" : animation;
}
