/*
 * Wraps its content in a view whose opacity drops to 0.62 and returns to 1 in 220 ms after a
 * change of scheme, unless the device asks for reduced motion.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { AccessibilityInfo, Animated } from "react-native";
import { hasNativeAnimation } from "@/platform/page/native-animation";
import { useAppearanceScheme } from "@/ui/theme/appearance";

/** Fades its content in when the scheme turns light or dark. */
export function ThemeTransition({ children }: { children: ReactNode }) {
  const scheme = useAppearanceScheme();
  // Starts as the scheme of the first render, so mounting causes no fade.
  const seen = useRef(scheme);
  const [opacity] = useState(() => new Animated.Value(1));

  useEffect(() => {
    if (seen.current === scheme) return;
    seen.current = scheme;
    let isLatest = true;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (reduced) => {
        // The answer comes later; by then the cleanup may have marked this run as outdated.
        if (reduced || !isLatest) return;
        opacity.setValue(0.62);
        Animated.timing(opacity, { toValue: 1, duration: 220, useNativeDriver: hasNativeAnimation }).start();
      },
      () => undefined,
    );
    return () => {
      isLatest = false;
    };
  }, [scheme, opacity]);

  return <Animated.View style={{ opacity }}>{children}</Animated.View>;
}
