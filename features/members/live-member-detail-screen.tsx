import { useRouter } from "expo-router";
import { useRef } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useStaffSession } from "@/auth/use-staff-session";
import { SignedInOnly } from "@/features/front-desk/signed-in-only";
import { TextPanel } from "@/features/shell/text-panel";
import { useBannerRoom } from "@/features/shell/updates/banner-place";
import { ActionButton } from "@/ui/action-button";
import { PullRefreshControl } from "@/ui/pull-refresh-control";
import type { RefreshTask } from "@/ui/refresh-tasks";
import { usePullToRefresh } from "@/ui/screen-refresh";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { spacingTokens } from "@/ui/tokens";
import { SignedInMemberDetail } from "./detail/signed-in-member-detail";

/** One member's record. The link names both the gym and the member, also one who waits on this phone to be sent. */
export function LiveMemberDetailScreen({ businessId, memberId }: { businessId?: string; memberId?: string }) {
  const colors = useThemeColors();
  const router = useRouter();
  const session = useStaffSession();
  const task = useRef<RefreshTask | null>(null);
  const { refreshing, onRefresh } = usePullToRefresh(() => task.current?.());
  const gymId = typeof businessId === "string" ? businessId : null;
  const toMembers = () => (gymId ? router.dismissTo({ pathname: "/staff/live/members", params: { businessId: gymId } }) : router.dismissTo("/staff/live"));
  return (
    <SafeAreaView edges={["top", "bottom"]} style={{ flex: 1, backgroundColor: colors.background }}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        refreshControl={<PullRefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
        contentContainerStyle={[styles.column, { paddingBottom: spacingTokens.lg + useBannerRoom() }]}
      >
        <ThemedText role="heading" aria-level={1} style={styles.title}>
          Member record
        </ThemedText>
        <SignedInOnly session={session} signedOut="Sign in again to view live member records.">
          {gymId && typeof memberId === "string" ? (
            <SignedInMemberDetail businessId={gymId} memberId={memberId} onRefreshChange={(next) => (task.current = next)} />
          ) : (
            <TextPanel title="Member unavailable" text="Return to the member list and choose a member again." />
          )}
        </SignedInOnly>
        <ActionButton label="Back to members" variant="quiet" onPress={toMembers} />
      </ScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  column: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md },
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
