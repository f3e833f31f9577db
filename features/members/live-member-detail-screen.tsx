import { useRouter } from "expo-router";
import { useRef } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useStaffSession } from "@/auth/use-staff-session";
import { useBannerRoom } from "@/features/frame/banner-place";
import { SignedInOnly } from "@/features/frame/signed-in-only";
import { TextPanel } from "@/features/frame/text-panel";
import { SignedInMemberDetail } from "@/features/members/record/signed-in-member-detail";
import { ActionButton } from "@/ui/blocks/action-button";
import { PullRefreshControl } from "@/ui/loading/pull-refresh-control";
import type { RefreshTask } from "@/ui/loading/refresh-tasks";
import { usePullToRefresh } from "@/ui/loading/screen-refresh";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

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
