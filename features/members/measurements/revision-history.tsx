/*
 * Shows in a sheet how one measurement read at first and after its corrections. The load is null
 * while the revisions are awaited, then either a failure with its sentence or the list, and each
 * of the three has its own line in the sheet. Revisions stand in the order in which they were
 * read; nothing here sorts them.
 */
import { StyleSheet, View } from "react-native";
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { formatDayShort } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { recorderName, revisionValues } from "./measurement-words";
import { type MeasurementRevision, useMeasurementRevisions } from "./use-measurement-revisions";

type RevisionHistoryProps = { businessId: string; memberId: string; entry: MemberMeasurement; onClose: () => void };

export function RevisionHistory({ businessId, memberId, entry, onClose }: RevisionHistoryProps) {
  const load = useMeasurementRevisions({ businessId, memberId, measurementId: entry.id });
  return (
    <FormSheet visible title={`History · ${formatDayShort(entry.measuredOn)}`} onClose={onClose}>
      {load === null ? <LoadingBlock what="the revision history" /> : null}
      {load?.ok === false ? <StatusLine tone="danger" message={load.message} /> : null}
      {load?.ok ? load.revisions.map((revision) => <Revision key={revision.revisionNo} revision={revision} currentNo={entry.revisionNo} />) : null}
    </FormSheet>
  );
}

/**
 * The current revision is found by its number, not by its place in the list.
 */
function Revision({ revision, currentNo }: { revision: MeasurementRevision; currentNo: number }) {
  const colors = useThemeColors();
  const { revisionNo, note, measuredOn } = revision;
  // The original is number 1, so corrections count one lower: revision 3 reads "Correction 2".
  const name = revisionNo === 1 ? "Original" : `Correction ${revisionNo - 1}`;
  // The day is the revision's own, since a correction may move it, while the sheet's title has the
  // entry's day. A missing note stays empty and is skipped below. Each text is also its React key,
  // so the lines of one revision must differ.
  const lines = [revisionValues(revision), note && `“${note}”`, `${recorderName(revision)} · ${formatDayShort(measuredOn)}`];
  return (
    <View style={[styles.revision, { borderColor: colors.line }]}>
      <ThemedText kind="label" strong>
        {revisionNo === currentNo ? `${name} (current)` : name}
      </ThemedText>
      {lines.map((line) =>
        line ? (
          <ThemedText key={line} kind="label" tone="muted">
            {line}
          </ThemedText>
        ) : null,
      )}
    </View>
  );
}

const styles = StyleSheet.create({ revision: { gap: 2, paddingTop: spacingTokens.sm, borderTopWidth: 1 } });
