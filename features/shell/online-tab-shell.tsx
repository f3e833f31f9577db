import { useLocalSearchParams, useRouter } from "expo-router";
import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { staffAuthDisabledMessage } from "@/auth/staff-auth";
import { useStaffSession } from "@/auth/use-staff-session";
import { useScreenBusinessId } from "@/data/live/selected-gym";
import { ActionButton } from "@/ui/action-button";
import { LoadingBlock } from "@/ui/loading-block";
import { PullRefreshControl } from "@/ui/pull-refresh-control";
import { ScreenRefreshProvider, useScreenRefreshState } from "@/ui/screen-refresh";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { spacingTokens } from "@/ui/tokens";
import { NotificationBell } from "./notifications/notification-bell";
import type { StaffRole } from "./role-tables";
import { useSelectedStaffRole } from "./selected-staff-role";
import { SignedInBody } from "./signed-in-body";
import { TextPanel } from "./text-panel";
import { useBannerRoom } from "./updates/banner-place";

export type OnlineTabContext = {
  businessId: string;
  businessName: string;
  role: StaffRole;
  accountId: string;
};

type OnlineTabShellProps = {
  title: string;
  intro: string;
  /** Draws the screen's content once account and gym are settled. */
  children: (context: OnlineTabContext) => ReactNode;
};

/** The frame of every screen that needs the network and works for one gym. */
export function OnlineTabShell({ title, intro, children }: OnlineTabShellProps) {
  const colors = useThemeColors();
  const { businessId } = useLocalSearchParams();
  const routeBusinessId = typeof businessId === "string" ? businessId : null;
  return (
    <SafeAreaView edges={["top", "bottom"]} style={[styles.screen, { backgroundColor: colors.background }]}>
      <ScreenRefreshProvider>
        <RefreshingColumn>
          <Heading title={title} routeBusinessId={routeBusinessId} />
          <ThemedText tone="muted" style={styles.intro}>
            {intro}
          </ThemedText>
          <SessionBody title={title} routeBusinessId={routeBusinessId}>
            {children}
          </SessionBody>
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

type SessionBodyProps = Pick<OnlineTabShellProps, "title" | "children"> & { routeBusinessId: string | null };

function SessionBody({ title, routeBusinessId, children }: SessionBodyProps) {
  const router = useRouter();
  const { state, refresh } = useStaffSession();
  switch (state.status) {
    case "disabled":
      return <TextPanel title="Live staff unavailable" text={staffAuthDisabledMessage(state.reason) ?? ""} />;
    case "resolving":
      return <LoadingBlock what="your staff session" />;
    case "signed-out":
      return (
        <TextPanel title="Session ended" text="This device has no usable staff session. Sign in with a staff email code to continue.">
          <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
        </TextPanel>
      );
    case "unavailable":
      return (
        <TextPanel title="API unavailable" text="The staff API could not be reached from this device.">
          <ActionButton label="Try again" onPress={refresh} />
        </TextPanel>
      );
    default:
      return (
        <SignedInBody title={title} routeBusinessId={routeBusinessId}>
          {children}
        </SignedInBody>
      );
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
