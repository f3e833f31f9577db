import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { AccessibilityInfo, Animated } from "react-native";
import { hasNativeAnimation } from "@/platform/page/native-animation";
import type { ThemePreference } from "@/ui/theme/theme-preference";

/** The movement of whichever tile was chosen last: it starts small, its badge faint, and settles. */
export function useTileMotion(chosen: ThemePreference) {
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

  // The values pass from one tile to the other as those are drawn, which would end a movement that began before.
  const moved = useRef(chosen);
  useLayoutEffect(() => {
    if (moved.current === chosen) return;
    moved.current = chosen;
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
  }, [chosen, scale, badgeOpacity]);

  return { scale, badgeOpacity };
}
