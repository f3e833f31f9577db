import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { staffAuthDisabledMessage } from "@/api/staff-auth";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { useStaffSession } from "@/auth/use-staff-session";
import { ActionButton } from "@/ui/blocks/action-button";
import { PullRefreshControl } from "@/ui/loading/pull-refresh-control";
import { ScreenRefreshProvider, useScreenRefreshState } from "@/ui/loading/screen-refresh";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { useBannerRoom } from "./banner-place";
import { NotificationBell } from "./notification-bell";
import { openScreen } from "./open-screen";
import { useSelectedStaffRole } from "./selected-staff-role";
import { TextPanel } from "./text-panel";

type TabFrameProps = {
  title: string;
  intro: string;
  /** The gym that the screen's link names; the bell counts for it. */
  routeBusinessId: string | null;
  /** Stands there while the session is being read. */
  resolving: ReactNode;
  /** Drawn once somebody is signed in, also without a network. */
  children: ReactNode;
};

/** Heading, bell and intro in a column that reloads on a pull, with what a missing session needs. */
export function TabFrame({ title, intro, routeBusinessId, resolving, children }: TabFrameProps) {
  const colors = useThemeColors();
  return (
    <SafeAreaView edges={["top", "bottom"]} style={[styles.screen, { backgroundColor: colors.background }]}>
      <ScreenRefreshProvider>
        <RefreshingColumn>
          <Heading title={title} routeBusinessId={routeBusinessId} />
          <ThemedText tone="muted" style={styles.intro}>
            {intro}
          </ThemedText>
          <SessionBody resolving={resolving}>{children}</SessionBody>
        </RefreshingColumn>
      </ScreenRefreshProvider>
    </SafeAreaView>
  );
}

/** One pull reloads every section that offers it. */
function RefreshingColumn({ children }: { children: ReactNode }) {
  const { active, refreshing, onRefresh } = useScreenRefreshState();
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      refreshControl={<PullRefreshControl enabled={active} refreshing={refreshing} onRefresh={onRefresh} />}
      contentContainerStyle={[styles.column, { paddingBottom: spacingTokens.lg + useBannerRoom() }]}
    >
      {children}
    </ScrollView>
  );
}

function Heading({ title, routeBusinessId }: { title: string; routeBusinessId: string | null }) {
  const businessId = useScreenBusinessId(routeBusinessId);
  const role = useSelectedStaffRole(businessId);
  return (
    <View style={styles.heading}>
      <ThemedText role="heading" aria-level={1} style={styles.title}>
        {title}
      </ThemedText>
      <NotificationBell businessId={businessId} role={role} />
    </View>
  );
}

function SessionBody({ resolving, children }: Pick<TabFrameProps, "resolving" | "children">) {
  const { state, refresh } = useStaffSession();
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return resolving;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text="This device has no usable staff session. Sign in with a staff email code to continue.">
          <ActionButton label="Go to staff sign-in" onPress={() => openScreen("/staff/login")} />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel title="API unavailable" text="The staff API could not be reached from this device.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      );
    default:
      return children;
  }
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md },
  // With large text the bell moves below a long title, and a title longer than the screen breaks.
  heading: { minHeight: 44, flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacingTokens.md },
  title: { flexGrow: 1, flexShrink: 1, minWidth: 0, fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
  intro: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 20 },
});
