/*
 * Shows the arrivals of one branch on one day, from the headline and figures down to the log with
 * its cards. A day is read first, its visits pass once through endVisits, and the totals, the
 * filter and the cards then work from that single list. Two pieces of state live here: the chosen
 * filter, and the visit to correct, which a card sets and the closing sheet clears. Rights are
 * tested against the branch of the visit concerned, not against the branch on view.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { ApiClient } from "@/api/staff-api";
import { type ArrivalFilter, isCoveredBasis } from "@/features/attendance/attendance-labels";
import { arrivalStats, attendanceDayLabel, filterArrivals, logCountLine } from "@/features/attendance/attendance-rules";
import { useWaitingCheckOuts } from "@/features/attendance/check-out/use-waiting-check-outs";
import { CorrectionSheet } from "@/features/attendance/corrections/correction-sheet";
import type { VisitToCorrect } from "@/features/attendance/corrections/use-correction";
import type { StaffRole } from "@/features/frame/role-rights";
import { Rows } from "@/features/frame/screen";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { MissingSave } from "@/ui/loading/missing-save";
import { OnlineGate } from "@/ui/loading/online-gate";
import { formatTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { ArrivalsLog } from "./arrivals-log";
import { type AttendanceBranch, arrivalCorrectionAllowed, canCheckOutAt, correctionsOffered, type VisitContext } from "./attendance-rights";
import { DaySummary } from "./day-summary";
import { LatestArrivals } from "./latest-arrivals";
import { OtherBranchVisits } from "./other-branch-visits";
import { PassNotices } from "./pass-notices";
import { RecordVisitPanel } from "./record-visit-panel";
import { useArrivals } from "./use-arrivals";
import { VisitCard } from "./visit-card";

type AttendanceTodayProps = {
  accountId: string;
  api: ApiClient;
  branch: AttendanceBranch;
  branches: readonly AttendanceBranch[];
  businessId: string;
  context: VisitContext;
  date: string;
  /**
   * Counts only together with viewingToday: a past day is not read live even when this is on.
   */
  liveUpdates: boolean;
  role: StaffRole;
  today: string;
  viewingToday: boolean;
};

/**
 * Looked up by the query's status. A status without an entry gives undefined, so there is no
 * failure text and no refresh button on its account. Both texts can speak of a last read because
 * they are reached only when a day is already held.
 */
const FAILED_READ_COPY: Record<string, string> = {
  offline: "Needs internet. Showing the last read on this screen.",
  server: "The last refresh failed. Showing the last read on this screen.",
};

/** The arrivals of one branch and day; another branch or day is another view. */
export function AttendanceToday(props: AttendanceTodayProps) {
  const { accountId, api, branch, branches, businessId, context, date, liveUpdates, role, today, viewingToday } = props;
  const { query, day, lastWeekArrivals } = useArrivals({ api, branchId: branch.id, date, isLive: viewingToday && liveUpdates });
  const [filter, setFilter] = useState<ArrivalFilter>("all");
  // Holds the visit itself and not its id, so the sheet stays open on the visit as it was when
  // chosen, even if a later read or another filter takes its row out of the log.
  const [target, setTarget] = useState<VisitToCorrect | null>(null);
  // Stands above the early return because hooks must run in the same order on every render, so it
  // is also called while there is no day yet.
  const endVisits = useWaitingCheckOuts(accountId, businessId, day);

  // The gate takes over only while there is nothing to show. With a day in hand, a failed refresh
  // leaves the list in place and adds a message above it.
  if (!day) {
    return (
      <OnlineGate state={query} what="today's arrivals" section="Attendance">
        {() => null}
      </OnlineGate>
    );
  }
  const { timezone } = day;
  const visits = endVisits(day.visits);
  // Now is the time of the read and not the device's clock, so whatever is worked out from it
  // matches the "last read" caption and stands still until the next read.
  const dayContext = { businessDate: day.date, timezone, now: day.readAt };
  // Counted from all visits and not from the filtered ones, so a filter never changes the headline
  // or the summary. With 12 visits of which 3 pass the filter, the figures still rest on the 12
  // while the log gets 3 rows.
  const stats = arrivalStats(visits, isCoveredBasis, dayContext);
  const shown = filterArrivals(visits, filter, dayContext);
  const failure = FAILED_READ_COPY[query.status];
  return (
    <>
      <View style={styles.headline}>
        <ThemedText kind="heading" role="heading" aria-level={2}>
          {`${stats.arrivals} ${viewingToday ? "checked in today" : `on ${attendanceDayLabel(day.date, today)}`}`}
        </ThemedText>
        <Note kind="caption" text={`${logCountLine(stats.arrivals, day.date, today)} · ${timezone} · last read ${formatTime(day.readAt)}`} />
      </View>
      <MissingSave isMissing={query.lacksSave} />
      <StatusLine message={failure} />
      {failure || (viewingToday && !liveUpdates) ? <ActionButton variant="quiet" label="Refresh arrivals" onPress={query.reload} /> : null}
      <RecordVisitPanel accountId={accountId} api={api} branches={branches} branchId={branch.id} businessId={businessId} context={context} role={role} />
      <DaySummary stats={stats} visits={visits} timezone={timezone} lastWeekArrivals={lastWeekArrivals} />
      <LatestArrivals visits={visits} />
      <ArrivalsLog filter={filter} onFilter={setFilter} isEmptyDay={visits.length === 0} rows={shown.length} />
      <Rows
        keepPlace
        data={shown}
        // Rows of another filter are others: following one of them would take the filters out of view.
        keyExtractor={({ id }) => `${filter} ${id}`}
        renderItem={({ item }) => (
          <VisitCard
            // A row that is used again for another visit must not keep the state of its check-out.
            key={item.id}
            accountId={accountId}
            businessId={businessId}
            branchName={item.branchId === branch.id ? branch.name : item.branchName}
            canCheckOut={canCheckOutAt(context, item.branchId)}
            canCorrect={correctionsOffered(context, item)}
            visit={item}
            onCorrect={setTarget}
          />
        )}
        ListFooterComponent={
          <View style={styles.footer}>
            {branches.length > 1 ? <OtherBranchVisits api={api} branchId={branch.id} branchName={branch.name} /> : null}
            <PassNotices api={api} role={role} />
          </View>
        }
      />
      {target ? (
        <CorrectionSheet
          key={target.id}
          api={api}
          accountId={accountId}
          businessId={businessId}
          assignmentId={context.assignmentId}
          canCorrectArrival={arrivalCorrectionAllowed(context, target.branchId)}
          timezone={timezone}
          visit={target}
          onClose={() => setTarget(null)}
        />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  headline: { gap: spacingTokens.xs },
  footer: { gap: spacingTokens.md, paddingTop: spacingTokens.md },
});
