import { Stack } from "expo-router";
import { useEffect, useState, useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { getStaffSessionEpoch, subscribeStaffSessionEpoch } from "@/api/session-epoch";
import { clearSelectedBusinessId, getSelectedBusinessId } from "@/auth/selected-gym";
import { addSyncListener, isScopeActive, type SyncStatusEvent } from "@/data/local/sync/sync-state";
import { openScreen } from "@/features/frame/open-screen";
import { UpdateBanner } from "@/features/shell/updates/update-banner";
import { tellRevokedLoss } from "@/features/start/sign-in/use-revoked-loss";
import { hideCoveredScreens } from "@/platform/page/covered-screens";
import { useThemeColors } from "@/ui/theme/theme";
import { FailedScreen } from "./failed-screen";

hideCoveredScreens();

/** Everything that a signed-in staff member works in. Each change of the session discards all of its screens and starts anew. */
export function LiveStaffLayout() {
  const colors = useThemeColors();
  const epoch = useSyncExternalStore(subscribeStaffSessionEpoch, getStaffSessionEpoch, getStaffSessionEpoch);
  const [builtFor, setBuiltFor] = useState(epoch);
  // The router forgets where the old screens stood only once they are gone: a new key alone would open the same ones again.
  useEffect(() => setBuiltFor(epoch), [epoch]);
  useEffect(() => addSyncListener(leadToSignIn), []);
  return (
    <View style={styles.area}>
      {epoch === builtFor ? (
        <Stack
          key={epoch}
          unstable_screenErrorBoundary={FailedScreen}
          screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }}
        />
      ) : null}
      <UpdateBanner />
    </View>
  );
}

/** Once for all sync headers, and also when the ended session has discarded them: what the sign-in screen tells, it tells once. */
function leadToSignIn({ status, scope }: SyncStatusEvent): void {
  if (status === "session-expired") void openScreen("/staff/login");
  if (status !== "access-revoked") return;
  // The end of access to another gym throws nobody out of the one in which they work.
  if (scope.businessId !== getSelectedBusinessId() && !isScopeActive(scope)) return void tellRevokedLoss(scope.accountId);
  // The account may have other gyms, and an only one is opened for it when none is selected.
  if (scope.businessId === getSelectedBusinessId()) clearSelectedBusinessId();
  void openScreen("/staff/login");
}

const styles = StyleSheet.create({ area: { flex: 1 } });
