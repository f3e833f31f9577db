import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { LocalVisit } from "@/data/local/readers";
import { admissionText } from "@/features/attendance/attendance-labels";
import { AttendanceCheckOut } from "@/features/attendance/check-out/attendance-check-out";
import { useWaitingCheckOuts } from "@/features/attendance/check-out/use-waiting-check-outs";
import { visitDurationLabel } from "@/features/members/member-labels";
import { visitKey } from "@/features/members/record/join-visits";
import type { MemberPanelContext } from "@/features/members/record/member-record";
import { useNow } from "@/platform/page/clock";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { MissedVisitAction } from "./missed-visit-action";
import { isCheckOutOffered, isHere } from "./visit-offers";

const INFO = [
  "Admission basis is history and does not decide future entry.",
  "A check-out uses the server clock and is one per visit; a visit with no check-out has no duration.",
];

export function RecentVisits(context: MemberPanelContext) {
  const { accountId, businessId, record, online } = context;
  const { member, branches, visits } = record;
  const now = useNow();
  const isCheckOutWaiting = useWaitingCheckOuts(accountId, businessId);
  // Read again after a press, the record may say that the visit is over, or that there is no right to end it: the outcome must stay.
  const [pressed, setPressed] = useState<LocalVisit | null>(null);
  const isPressed = (visit: LocalVisit) => pressed !== null && visitKey(visit) === visitKey(pressed);

  const checkOutOf = (visit: LocalVisit) => {
    const isWaiting = isCheckOutWaiting(visit);
    const isOffered = !visit.checkedOutAt && isCheckOutOffered({ record, online }, visit.branchId);
    if (!isPressed(visit) && !isWaiting && !isOffered) return null;
    // The check-out under way is that of the id with which it began, also when the server gives the visit its own meanwhile.
    const named = isPressed(visit) ? { ...visit, id: pressed!.id } : visit;
    return (
      <AttendanceCheckOut
        accountId={accountId}
        businessId={businessId}
        memberId={member.id}
        memberName={member.displayName}
        visit={named}
        isWaiting={isWaiting}
        onPress={() => setPressed(named)}
      />
    );
  };
  // Whoever leaves stands at the desk: the check-out is at hand wherever the record is scrolled to, and stays to tell how it ended.
  const leaving = visits.find((visit) => isHere(isPressed(visit) ? { ...visit, checkedOutAt: null } : visit, now));
  const checkOut = leaving && checkOutOf(leaving);

  return (
    <Panel title="Recent visits" info={INFO}>
      {visits.length === 0 ? <Note text="No visits are recorded for this member." /> : null}
      {visits.map((visit) => (
        <View key={visitKey(visit)} style={styles.visit}>
          <VisitFacts visit={visit} branchName={branches.find(({ id }) => id === visit.branchId)?.name ?? "Not recorded"} />
          {visit === leaving ? null : checkOutOf(visit)}
        </View>
      ))}
      {checkOut ? (
        <PinnedBar>
          <Revealed key={visitKey(leaving)}>{checkOut}</Revealed>
        </PinnedBar>
      ) : null}
      <MissedVisitAction {...context} />
    </Panel>
  );
}

type VisitFactsProps = { visit: LocalVisit; branchName: string };

function VisitFacts({ visit, branchName }: VisitFactsProps) {
  const colors = useThemeColors();
  const { arrivedAt, checkedOutAt, source } = visit;
  const place = [branchName, admissionText(visit.admissionBasis ?? "not_evaluated"), source === "retrospective" && "Missed-visit record"];
  const end = checkedOutAt ? [`Checked out ${formatDateTime(checkedOutAt)}`, visitDurationLabel(visit.durationSeconds ?? null)] : ["Open now"];
  return (
    <View style={[styles.facts, { borderColor: colors.line }]}>
      <WrapRow align="center">
        <Share>
          <ThemedText kind="body">{formatDateTime(arrivedAt)}</ThemedText>
        </Share>
        <Pill label={checkedOutAt ? "Done" : "Open"} tone={checkedOutAt ? "neutral" : "warning"} />
      </WrapRow>
      {[place, [...end, visit.retrospectiveReason]].map((parts) => {
        const line = parts.filter(Boolean).join(" · ");
        return (
          <ThemedText kind="caption" key={line} tone="muted">
            {line}
          </ThemedText>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  visit: { gap: spacingTokens.sm },
  facts: { gap: 2, paddingTop: spacingTokens.sm, borderTopWidth: 1 },
});
