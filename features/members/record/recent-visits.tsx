/*
 * Lists a member's visits, each with its facts and, while it is open, what can be done about its
 * check-out. The visits come from the record, but whether a check-out already waits is read from
 * the outbox, so a row can change before the record does. A check-out made here is reported
 * through `onChanged`, which the panel's owner supplies. Times are written in the record's zone,
 * not the phone's.
 */
import { StyleSheet, View } from "react-native";
import type { LocalVisit } from "@/data/local/readers";
import { useOutboxList } from "@/data/outbox/hooks";
import { OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import { admissionText } from "@/features/attendance/label-tables";
import { visitDurationLabel } from "@/features/members/member-labels";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { formatDateTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { sharedStyles } from "@/ui/theme/shared-styles";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { LiveCheckOutAction } from "./live-check-out-action";
import type { MemberPanelContext } from "./member-record";
import { MissedVisitAction } from "./missed-visit-action";
import { isCheckOutOffered } from "./visit-offers";

const INFO = [
  "Admission basis is history and does not decide future entry.",
  "A check-out uses the server clock and is one per visit; a visit with no check-out has no duration.",
];

export function RecentVisits(context: MemberPanelContext) {
  const { accountId, businessId, record, online, onChanged } = context;
  const { member, branches, visits, timezone } = record;
  // The list holds every kind of queued save, so it is narrowed to check-outs and keyed by visit
  // id. One that needs attention is left out: its visit is treated as if nothing waited, and the
  // button may come back.
  const { items } = useOutboxList(accountId, businessId);
  // A second check-out would only be refused.
  const waiting = new Set(items.filter(({ kind, state }) => kind === "checkOut" && state !== "needsAttention").map(({ payload }) => payload.visitId));

  // The order of the checks matters: a recorded check-out ends the matter, a waiting one shows the
  // saved note in place of the button, and only then is it asked whether a check-out is offered.
  const actionFor = (visit: LocalVisit) => {
    if (visit.checkedOutAt) return null;
    if (waiting.has(visit.id)) {
      return (
        <ThemedText tone="success" style={sharedStyles.meta}>
          {OFFLINE_SAVED_COPY}
        </ThemedText>
      );
    }
    // Decided per visit, since the answer depends on the visit's own branch as well as on the
    // record and the connection.
    if (!isCheckOutOffered({ record, online }, visit.branchId)) return null;
    return <LiveCheckOutAction accountId={accountId} businessId={businessId} memberId={member.id} visit={visit} onCheckedOut={onChanged} />;
  };

  return (
    <Panel title="Recent visits" info={INFO}>
      {visits.length === 0 ? (
        <ThemedText tone="muted" style={sharedStyles.meta}>
          No visits are recorded for this member.
        </ThemedText>
      ) : null}
      {visits.map((visit) => (
        <View key={visit.id} style={styles.visit}>
          <VisitFacts visit={visit} branchName={branches.find(({ id }) => id === visit.branchId)?.name ?? "Not recorded"} timezone={timezone} />
          {actionFor(visit)}
        </View>
      ))}
      <MissedVisitAction {...context} />
    </Panel>
  );
}

type VisitFactsProps = { visit: LocalVisit; branchName: string; timezone: string };

function VisitFacts({ visit, branchName, timezone }: VisitFactsProps) {
  const colors = useThemeColors();
  const { arrivedAt, checkedOutAt, source } = visit;
  // A visit without an admission basis is worded as not evaluated. The last entry is `false` for
  // any source but a retrospective one, and is dropped when the line is joined.
  const place = [branchName, admissionText(visit.admissionBasis ?? "not_evaluated"), source === "retrospective" && "Missed-visit record"];
  const end = checkedOutAt ? [`Checked out ${formatDateTime(checkedOutAt, timezone)}`, visitDurationLabel(visit.durationSeconds ?? null)] : ["Open now"];
  return (
    <View style={[styles.facts, { borderColor: colors.line }]}>
      <View style={styles.words}>
        <ThemedText style={styles.arrival}>{formatDateTime(arrivedAt, timezone)}</ThemedText>
        {[place, [...end, visit.retrospectiveReason]].map((parts) => {
          // Empty parts go before joining, so no stray dot is left. An open visit with no reason
          // gives just "Open now"; with the reason "Forgot card" it gives "Open now · Forgot
          // card".
          const line = parts.filter(Boolean).join(" · ");
          return (
            <ThemedText key={line} tone="muted" style={sharedStyles.note}>
              {line}
            </ThemedText>
          );
        })}
      </View>
      <Pill label={checkedOutAt ? "Done" : "Open"} tone={checkedOutAt ? "neutral" : "warning"} />
    </View>
  );
}

/**
 * `words` takes the width that the pill leaves, so long lines wrap beside it. The border colour is
 * set inline because it comes from the theme hook.
 */
const styles = StyleSheet.create({
  visit: { gap: spacingTokens.sm },
  facts: { flexDirection: "row", alignItems: "flex-start", gap: spacingTokens.sm, paddingTop: spacingTokens.sm, borderTopWidth: 1 },
  words: { flex: 1, gap: 2 },
  arrival: { fontFamily: fontFamilies.medium, fontSize: typographyTokens.sizes.body },
});
