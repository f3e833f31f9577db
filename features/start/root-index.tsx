/*
 * Draws one waiting line while two answers come in: the staff session's state and the stored
 * first-launch flag. Both go through decideRootRoute on each render, and once that yields a route
 * an effect opens it.
 */
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useStaffSession } from "@/auth/use-staff-session";
import { loadScreen } from "@/features/frame/load-screens";
import { openScreen } from "@/features/frame/open-screen";
import { useWaitingLine } from "@/ui/loading/use-waiting-line";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { readFirstLaunchSeen } from "./first-launch";
import { decideRootRoute } from "./start-routes";

/** The first screen: it only finds out where to go. */
export function RootIndex() {
  const colors = useThemeColors();
  const { state } = useStaffSession();
  // Null until storage has answered, so that "not read yet" stays distinct from false.
  const [firstLaunchSeen, setFirstLaunchSeen] = useState<boolean | null>(null);
  useEffect(() => {
    void readFirstLaunchSeen().then(setFirstLaunchSeen);
  }, []);

  const line = useWaitingLine("Opening Tovrek Gym…");
  const route = decideRootRoute(state, firstLaunchSeen);
  // Keyed on the route, so a render that decides the same one again does not open it twice. For
  // "/gate" the live screen is loaded ahead as well.
  useEffect(() => {
    if (!route) return;
    void openScreen(route);
    // Behind the gate.
    if (route === "/gate") void loadScreen("/staff/live");
  }, [route]);

  return (
    <SafeAreaView style={[styles.screen, { backgroundColor: colors.background }]}>
      <ThemedText kind="body" tone="muted" aria-live="polite" style={styles.line}>
        {line}
      </ThemedText>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: "center", justifyContent: "center", padding: spacingTokens.xl },
  line: { textAlign: "center" },
});
