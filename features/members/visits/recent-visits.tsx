/*
 * Lists a member's visits and offers the check-out where the record and the connection allow it.
 * The visit of somebody who is still here gets its check-out in a pinned bar instead of in its
 * row; other open visits keep theirs in the list. A press is remembered in `pressed`, which holds
 * that check-out on screen while the record changes underneath it. Each row's wording is worked
 * out from the visit alone, apart from the branch name.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { LocalVisit } from "@/data/local/readers";
import { keptCopy } from "@/data/outbox/outbox";
import { admissionText } from "@/features/attendance/attendance-labels";
import { AttendanceCheckOut } from "@/features/attendance/check-out/attendance-check-out";
import { KEPT_SIGNS } from "@/features/attendance/decide-visit-sign";
import { visitDurationLabel } from "@/features/members/member-labels";
import { visitKey } from "@/features/members/record/join-visits";
import type { MemberPanelContext } from "@/features/members/record/member-record";
import { CHECK_OUT_WAITS } from "@/features/members/record/member-today";
import { useNow } from "@/platform/page/clock";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { type StatusTone, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { MissedVisitAction } from "./missed-visit-action";
import { isCheckOutOffered, isHere } from "./visit-offers";

const INFO = [
  "Admission basis is history and does not decide future entry.",
  "A check-out uses the server clock and is one per visit; a visit with no check-out has no duration.",
];

export function RecentVisits(context: MemberPanelContext) {
  const { accountId, businessId, record, online } = context;
  const { member, branches, visits, listedVisits } = record;
  const now = useNow();
  // Read again after a press, the record may say that the visit is over, or that there is no right to end it: the outcome must stay.
  const [pressed, setPressed] = useState<LocalVisit | null>(null);
  // Compared by `visitKey` and not by id, since the id of the same visit can change while its
  // check-out is under way.
  const isPressed = (visit: LocalVisit) => pressed !== null && visitKey(visit) === visitKey(pressed);

  const checkOutOf = (visit: LocalVisit) => {
    // The right is asked for per branch, so one visit in the list may offer a check-out while
    // another does not.
    const isOffered = !visit.checkedOutAt && isCheckOutOffered({ record, online }, visit.branchId);
    // A pressed visit passes even when it is no longer offered. Without that, the successful
    // check-out would set `checkedOutAt`, and the component would vanish before it could tell the
    // outcome.
    if (!isPressed(visit) && !isOffered) return null;
    // The check-out under way is that of the id with which it began, also when the server gives the visit its own meanwhile.
    const named = isPressed(visit) ? { ...visit, id: pressed!.id } : visit;
    // `onPress` stores the visit under the id it was shown with, so a second press after the
    // server has given a new id still keeps the first one.
    return (
      <AttendanceCheckOut
        accountId={accountId}
        businessId={businessId}
        memberId={member.id}
        memberName={member.displayName}
        visit={named}
        onPress={() => setPressed(named)}
      />
    );
  };
  // Whoever leaves stands at the desk: the check-out is at hand wherever the record is scrolled to, and stays to tell how it ended.
  const leaving = visits.find((visit) => isHere(isPressed(visit) ? { ...visit, checkedOutAt: null } : visit, now));
  // Null when that visit may not be checked out, and then there is no pinned bar. Its row shows no
  // button either, so the action never appears twice. The search for `leaving` treats a pressed
  // visit as not yet checked out, which keeps it in the bar after the check-out succeeds.
  const checkOut = leaving && checkOutOf(leaving);

  return (
    <Panel title="Recent visits" info={INFO}>
      {listedVisits.length === 0 ? <Note text="No visits are recorded for this member." /> : null}
      {listedVisits.map((visit) => (
        <View key={visitKey(visit)} style={styles.visit}>
          <VisitFacts visit={visit} branchName={branches.find(({ id }) => id === visit.branchId)?.name ?? "Not recorded"} />
          {visit.invalid ? <NeedsAttentionLink businessId={businessId} /> : visit === leaving ? null : checkOutOf(visit)}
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

/**
 * Takes the place of the check-out on a visit marked invalid, as that one has to be dealt with on
 * another screen.
 */
function NeedsAttentionLink({ businessId }: { businessId: string }) {
  const router = useRouter();
  const open = () => router.navigate({ pathname: "/staff/live/needs-attention", params: { businessId } });
  return <ActionButton variant="quiet" label="Open Needs attention" onPress={open} />;
}

type VisitFactsProps = { visit: LocalVisit; branchName: string };

/**
 * Two muted lines below the arrival time: the first says where and on what basis the member came
 * in, the second how the visit ended and, if there is one, the reason for recording it afterwards.
 */
function VisitFacts({ visit, branchName }: VisitFactsProps) {
  const colors = useThemeColors();
  const { arrivedAt, source } = visit;
  // The last entry is `false` for a visit that was not recorded afterwards, and drops out when the
  // line is joined. A missing admission basis is worded as "not_evaluated".
  const place = [branchName, admissionText(visit.admissionBasis ?? "not_evaluated"), source === "retrospective" && "Missed-visit record"];
  const { label, tone, end } = endOf(visit);
  return (
    <View style={[styles.facts, { borderColor: colors.line }]}>
      <WrapRow align="center">
        <Share>
          <ThemedText kind="body">{formatDateTime(arrivedAt)}</ThemedText>
        </Share>
        <Pill label={label} tone={tone} />
      </WrapRow>
      {[place, [end, visit.retrospectiveReason]].map((parts) => {
        // Only what is there gets a separator: an open visit without a reason reads "Open now",
        // with no dot after it.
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

/**
 * The order of the checks matters. An invalid visit is reported as refused whether or not it has a
 * check-out time, and only a visit with such a time can be "Done".
 */
function endOf({ invalid, isCheckOutWaiting, checkedOutAt, durationSeconds }: LocalVisit): { label: string; tone: StatusTone; end: string } {
  if (invalid) return { label: KEPT_SIGNS.refused.words, tone: KEPT_SIGNS.refused.tone, end: keptCopy("refused") };
  if (!checkedOutAt) return { label: "Open", tone: "warning", end: "Open now" };
  // A check-out still waiting already counts as "Done" in the pill, but the line says that it
  // waits and gives no time or duration. A missing duration is passed on as null.
  const end = isCheckOutWaiting ? CHECK_OUT_WAITS : `Checked out ${formatDateTime(checkedOutAt)} · ${visitDurationLabel(durationSeconds ?? null)}`;
  return { label: "Done", tone: "neutral", end };
}

const styles = StyleSheet.create({
  visit: { gap: spacingTokens.sm },
  facts: { gap: 2, paddingTop: spacingTokens.sm, borderTopWidth: 1 },
});
