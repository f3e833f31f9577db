import { useFocusEffect, usePreventRemove, useRouter } from "expo-router";
import { useCallback, useState } from "react";
import { onBackButton } from "@/platform/page/back-button";

export type LeaveGuard = {
  /** Whether somebody tried to leave and has not decided yet. */
  asking: boolean;
  stay: () => void;
  leaveAndKeep: () => void;
};

/**
 * While `active`, nothing takes the screen away before staff have decided: no navigation, no gesture, neither back button,
 * and no closing of the browser's page.
 */
export function useLeaveGuard(active: boolean): LeaveGuard {
  const router = useRouter();
  const [asking, setAsking] = useState(false);
  const [leaving, setLeaving] = useState(false);
  const guards = active && !leaving;
  const ask = useCallback(() => setAsking(true), []);
  const letGo = usePreventRemove(guards, ask);
  // The router hears the phone's button only while there is a screen to go back to; otherwise the application would close.
  useFocusEffect(useCallback(() => (guards ? onBackButton(ask) : undefined), [guards, ask]));

  return {
    asking: asking && active,
    stay: () => setAsking(false),
    leaveAndKeep() {
      setAsking(false);
      setLeaving(true);
      // The state alone would guard this very navigation.
      letGo();
      router.dismissTo("/staff/live");
    },
  };
}
