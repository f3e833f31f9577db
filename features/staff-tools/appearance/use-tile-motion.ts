import { useEffect, useRef, useState } from "react";
import { AccessibilityInfo, Animated } from "react-native";
import { hasNativeAnimation } from "@/platform/page/native-animation";

/** The movement of whichever tile was chosen last: it starts small, its badge faint, and settles. */
export function useTileMotion() {
  const [scale] = useState(() => new Animated.Value(1));
  const [badgeOpacity] = useState(() => new Animated.Value(1));
  const reducesMotion = useRef(false);
  const running = useRef<Animated.CompositeAnimation | null>(null);

  useEffect(() => {
    let mounted = true;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (reduced) => {
        if (mounted) reducesMotion.current = reduced;
      },
      () => undefined,
    );
    return () => {
      mounted = false;
      running.current?.stop();
    };
  }, []);

  function settle(): void {
    running.current?.stop();
    running.current = null;
    if (reducesMotion.current) {
      scale.setValue(1);
      badgeOpacity.setValue(1);
      return;
    }
    scale.setValue(0.95);
    badgeOpacity.setValue(0.35);
    running.current = Animated.parallel([
      Animated.spring(scale, { toValue: 1, damping: 16, mass: 0.7, stiffness: 220, useNativeDriver: hasNativeAnimation }),
      Animated.timing(badgeOpacity, { toValue: 1, duration: 200, useNativeDriver: hasNativeAnimation }),
    ]);
    running.current.start();
  }

  return { scale, badgeOpacity, settle };
}
