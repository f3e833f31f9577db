/*
 * Shows the two ways a check-in ends: confirmed by the server, or kept on the phone. Both open
 * with a sign bearing the member's name and a time. The confirmed one derives its sign from the
 * visit and the entitlement, the kept one from the state of its outbox entry. Only the confirmed
 * panel offers another visit.
 */
import { StyleSheet, View } from "react-native";
import type { Scope } from "@/data/local/scopes/scope-store";
import { keptCopy } from "@/data/outbox/outbox";
import { useKeptState } from "@/data/outbox/use-outbox";
import { admissionText } from "@/features/attendance/attendance-labels";
import { decideVisitSign, type Entitlement, KEPT_SIGNS } from "@/features/attendance/decide-visit-sign";
import { VisitSign } from "@/features/attendance/visit-sign";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { formatDateTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { KEPT_COPY } from "./check-in-copy";
import { branchWarningNotice, outsidePlanWarningTitle, type RecordedVisit } from "./check-in-state";

type SavedOnPhonePanelProps = { scope: Scope; requestKey: string; memberName: string; tappedAt: string };

export function SavedOnPhonePanel({ scope, requestKey, memberName, tappedAt }: SavedOnPhonePanelProps) {
  // The entry is found by the attempt's request key, the same key under which queueCheckIn puts it
  // in the outbox. One state picks both the sign and the text, so the two cannot contradict each
  // other.
  const state = useKeptState(scope, requestKey);
  // The sign carries the time of the tap, which queueCheckIn also sends as occurredAt, and not the
  // time at which the visit was saved or sent.
  return (
    <Panel title="Saved on this phone">
      <VisitSign name={memberName} at={tappedAt} sign={KEPT_SIGNS[state]} />
      <ThemedText kind="label" role="alert" aria-live="polite">
        {keptCopy(state, KEPT_COPY)}
      </ThemedText>
    </Panel>
  );
}

/**
 * The entitlement may still be "awaited" when the visit is already recorded. That is kept apart
 * from null, and both reach decideVisitSign as they are, so the panel does not hold back the
 * confirmation for it.
 */
type RecordedVisitPanelProps = {
  visit: RecordedVisit;
  /** Null where the server could not say. */
  entitlement: Entitlement | "awaited" | null;
  memberName: string;
  branches: readonly { id: string; name: string }[];
  onRecordAnother: () => void;
};

export function RecordedVisitPanel({ visit, entitlement, memberName, branches, onRecordAnother }: RecordedVisitPanelProps) {
  // Null when the visit has no branch warning; the warning block is then left out entirely.
  const warning = branchWarningNotice(visit);
  // Time and branch come from the recorded visit, not from what was chosen in the form, so the
  // panel shows what the server holds. The branch list was loaded separately and may lack that id,
  // in which case the row reads "Branch unavailable".
  return (
    <Panel title="Live check-in recorded">
      <VisitSign name={memberName} at={visit.arrivedAt} sign={decideVisitSign(visit, entitlement)} />
      <ThemedText kind="label" tone="muted" role="alert" aria-live="polite">
        The server confirmed this visit. The same request key replays this result if the response is retried.
      </ThemedText>
      <Row label="Recorded time" value={formatDateTime(visit.arrivedAt)} />
      <Row label="Branch" value={branches.find(({ id }) => id === visit.branchId)?.name ?? "Branch unavailable"} />
      <Row label="Period basis · informational" value={admissionText(visit.admissionBasis)} />
      {warning ? <OutsidePlanWarning text={warning} /> : null}
      <ActionButton label="Record another live visit" onPress={onRecordAnother} />
    </Panel>
  );
}

/** Warns that the visit lies outside the member's plan. A screen reader hears it together with the recorded visit. */
function OutsidePlanWarning({ text }: { text: string }) {
  // The background depends on the active theme and is therefore set while rendering; radius and
  // spacing stand in the fixed styles.
  const colors = useThemeColors();
  return (
    <View style={[styles.warning, { backgroundColor: colors.warningSoft }]}>
      <ThemedText kind="body" strong tone="warning">
        {outsidePlanWarningTitle}
      </ThemedText>
      <ThemedText kind="caption" tone="warning">
        {text}
      </ThemedText>
    </View>
  );
}

const styles = StyleSheet.create({
  warning: { borderRadius: radiusTokens.sm, padding: spacingTokens.md, gap: spacingTokens.xs },
});
