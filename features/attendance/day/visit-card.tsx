/*
 * Shows one visit of a day's list: who came, how the visit is covered, how it ended and where its
 * record comes from. All facts come from the `visit` in the props, and two helpers turn them into
 * lines of text. The card's one state of its own is whether check-out was pressed, which keeps
 * that control in place when a newer list would take it away.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { formatDuration } from "@/data/local/business-date";
import { admissionText, isCoveredBasis } from "@/features/attendance/attendance-labels";
import { branchWarningStaffCopy } from "@/features/attendance/attendance-notes";
import { AttendanceCheckOut } from "@/features/attendance/check-out/attendance-check-out";
import type { VisitToCorrect } from "@/features/attendance/corrections/use-correction";
import { ActionButton } from "@/ui/blocks/action-button";
import { cardStyle } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDateTime, formatTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { OfflineVisitChip } from "./offline-visit-chip";
import type { AttendanceDayVisit } from "./use-arrivals";

type VisitCardProps = {
  accountId: string;
  businessId: string;
  branchName: string;
  /**
   * Counts only while the visit has no check-out, whereas `canCorrect` offers its button for ended
   * visits too.
   */
  canCheckOut: boolean;
  canCorrect: boolean;
  visit: AttendanceDayVisit;
  onCorrect: (visit: VisitToCorrect) => void;
};

export function VisitCard(props: VisitCardProps) {
  const { accountId, businessId, branchName, canCheckOut, canCorrect, visit, onCorrect } = props;
  // `isPressed` outweighs both `checkedOutAt` and `canCheckOut`. It is set by the press and
  // dropped by `onCheckedOut`; after that the list alone decides, so a visit that it shows as
  // ended loses the button.
  const colors = useThemeColors();
  // Read again after a press, the list may say that the visit is over, or that there is no right to end it: a refusal must stay in view.
  const [isPressed, setIsPressed] = useState(false);
  const { memberName, memberNumber, arrivedAt, admissionBasis } = visit;
  // A covered visit gets one short word whatever its details; any other basis is spelled out by
  // `admissionText` in a neutral tone.
  const isCovered = isCoveredBasis(admissionBasis);
  return (
    <View role="group" aria-label={memberName} style={styles.place}>
      <View style={cardStyle(colors)}>
        <WrapRow align="flex-start">
          <Share least={160} style={styles.member}>
            <ThemedText kind="body" strong>
              {memberName}
            </ThemedText>
            <Note text={`${branchName} · in ${formatTime(arrivedAt)}${memberNumber ? ` · ${memberNumber}` : ""}`} />
          </Share>
          <Pill label={isCovered ? "Covered" : admissionText(admissionBasis)} tone={isCovered ? "success" : "neutral"} />
        </WrapRow>
        {[stayLine(visit), provenanceLine(visit), visit.corrected && "Corrected."].map((line) =>
          line ? (
            <ThemedText key={line} kind="label" tone="muted">
              {line}
            </ThemedText>
          ) : null,
        )}
        {visit.recordedOffline ? <OfflineVisitChip arrivedAt={arrivedAt} syncedAt={visit.syncedAt} /> : null}
        {visit.branchWarning ? (
          <ThemedText kind="label" tone="warning">
            {branchWarningStaffCopy}
          </ThemedText>
        ) : null}
        <WrapRow align="flex-start" style={styles.actions}>
          {isPressed || (visit.checkedOutAt === null && canCheckOut) ? (
            <Share least={120}>
              <AttendanceCheckOut
                accountId={accountId}
                businessId={businessId}
                memberId={visit.memberId}
                memberName={memberName}
                visit={visit}
                onPress={() => setIsPressed(true)}
                onCheckedOut={() => setIsPressed(false)}
              />
            </Share>
          ) : null}
          {canCorrect ? (
            <Share least={120}>
              <ActionButton variant="quiet" label="Correct this visit" spokenLabel={`Correct this visit: ${memberName}`} onPress={() => onCorrect(visit)} />
            </Share>
          ) : null}
        </WrapRow>
      </View>
    </View>
  );
}

/**
 * The text also serves as the React key of its line, next to the provenance and the correction, so
 * the three must never read the same.
 */
function stayLine({ checkedOutAt, durationSeconds, isCheckOutWaiting }: AttendanceDayVisit): string {
  if (!checkedOutAt) return "Open · no check-out yet";
  // Asked only once a check-out time is there: a check-out that still waits shows neither that
  // time nor a duration.
  if (isCheckOutWaiting) return "Out · waits to be sent";
  // Compared with null and not by truthiness, so that a stay of 0 seconds still shows its
  // duration.
  return `Out ${formatDateTime(checkedOutAt)}${durationSeconds === null ? "" : ` · ${formatDuration(durationSeconds)}`}`;
}

/**
 * Null leaves the line out. A visit added later says so even if it was also recorded offline,
 * since `source` is asked first.
 */
function provenanceLine({ source, recordedOffline, confirmingStaffDisplayName, confirmedAt }: AttendanceDayVisit): string | null {
  if (source === "retrospective") {
    // Name and time are filled in separately: without a name it reads "confirmed by staff member",
    // and without a time the sentence ends there.
    return `Added later · confirmed by ${confirmingStaffDisplayName ?? "staff member"}${confirmedAt ? ` · ${formatDateTime(confirmedAt)}` : ""}`;
  }
  return recordedOffline ? "Saved offline at the real tap time." : null;
}

const styles = StyleSheet.create({
  place: { paddingTop: spacingTokens.md },
  member: { gap: 2 },
  // As in a sheet, the main action stands at the right.
  actions: { flexDirection: "row-reverse" },
});
