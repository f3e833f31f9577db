/*
 * Draws one branch's day from what useBranchDay returns: the gym's visits by branch, the figures,
 * then the arrivals. The figures and the arrivals may belong to different moments, so the arrivals
 * are checked against the chosen branch before they are shown. Choosing another branch goes up to
 * the caller, which passes the new branch back down.
 */
import { StyleSheet, View } from "react-native";
import { TextPanel } from "@/features/frame/text-panel";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { formatDay } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ArrivalsPanel } from "./arrivals-panel";
import { TodayFigures } from "./today-figures";
import { useBranchDay } from "./use-branch-day";
import { VisitsByBranch } from "./visits-by-branch";

type BranchDayProps = {
  businessId: string;
  accountId: string | null;
  sync: StaffSyncState | null;
  branch: { id: string; name: string };
  onSelectBranch: (branchId: string) => void;
};

/** One branch's day: live where the server answers, else from this phone's copy. */
export function BranchDay({ businessId, accountId, sync, branch, onSelectBranch }: BranchDayProps) {
  // The same reloadLive serves the retry button here and the refresh button of the arrivals.
  const { day, isLoading, reloadLive } = useBranchDay({ businessId, accountId, sync, branchId: branch.id });
  // Used in two places: alone while there is no day at all, and under the figures while the
  // arrivals of this branch are still to come.
  const loading = <LoadingBlock what={`today at ${branch.name}`} />;
  // A day that is there wins over isLoading, so a reload does not blank the screen. Without a day,
  // isLoading tells waiting from failure.
  if (!day) {
    if (isLoading) return loading;
    return (
      <TextPanel title="Today unavailable" text={`Today at ${branch.name} could not be loaded.`}>
        <ActionButton label="Try again" onPress={reloadLive} />
      </TextPanel>
    );
  }
  const { summary, arrivals, isOffline } = day;
  return (
    <>
      <VisitsByBranch byBranch={summary.visitsToday.byBranch} shownBranchId={branch.id} onSelectBranch={onSelectBranch} />
      <Note text={`${branch.name} · ${formatDay(summary.businessDate)}${isOffline ? " · Offline copy" : ""}`} />
      <TodayFigures summary={summary} />
      {arrivals.branchId === branch.id ? (
        <ArrivalsPanel accountId={accountId} businessId={businessId} branchName={branch.name} arrivals={arrivals} onRefresh={reloadLive} />
      ) : (
        <View style={styles.arrivalsToCome}>{loading}</View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  // As high as a long list: a screen that grows shorter would move under the finger.
  arrivalsToCome: { minHeight: 520 },
});
