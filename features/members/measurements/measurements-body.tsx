/*
 * Lays out a member's measurements: the trend, the latest values, the first few entries and the
 * sheet that is open. The parent holds the open sheet as one value, so there is one at most, and
 * the buttons here just ask for another. An archived member's entries can be read, but a note
 * takes the place of the actions.
 */
import type { Dispatch, SetStateAction } from "react";
import { measurementCopy } from "@/contracts/members/measurement-form";
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { useFirstFew } from "@/features/members/use-first-few";
import { ActionButton } from "@/ui/blocks/action-button";
import { Row } from "@/ui/blocks/row";
import { formatDayShort } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { MeasurementEntry } from "./measurement-entry";
import { MeasurementSheet } from "./measurement-sheet";
import { latestValues } from "./measurement-words";
import { MetricTrend } from "./metric-trend";
import { RevisionHistory } from "./revision-history";

type MeasurementsBodyProps = {
  businessId: string;
  memberId: string;
  memberStatus: "active" | "archived";
  /**
   * Newest first: the head of the list counts as the latest entry and its end as the first.
   */
  entries: readonly MemberMeasurement[];
  sheet: OpenSheet | null;
  onSheet: Dispatch<SetStateAction<OpenSheet | null>>;
};

/**
 * A correction and a history carry their entry. Each press makes a new object, and `close`
 * compares by that identity, so two openings for the same entry are told apart.
 */
export type OpenSheet = { kind: "record" } | { kind: "correct" | "revisions"; entry: MemberMeasurement };

export function MeasurementsBody({ businessId, memberId, memberStatus, entries, sheet, onSheet }: MeasurementsBodyProps) {
  // Only the rows are cut short. The trend and the latest values get all entries, as the change
  // since the first one needs the end of the list.
  const { shown, more } = useFirstFew(entries, "measurements");
  // A save that outlives its sheet must not close the next one.
  const close = () => onSheet((open) => (open === sheet ? null : open));
  // Governs the buttons only: a sheet that is open already stays if the status changes under it.
  const isActive = memberStatus === "active";
  return (
    <>
      {entries.length === 0 ? <Note text="No measurements recorded yet." /> : null}
      <MetricTrend entries={entries} />
      <LatestValues entries={entries} />
      {shown.map((entry) => (
        <MeasurementEntry
          key={entry.id}
          entry={entry}
          onCorrect={isActive ? () => onSheet({ kind: "correct", entry }) : null}
          onHistory={isActive && entry.revisionCount > 1 ? () => onSheet({ kind: "revisions", entry }) : null}
        />
      ))}
      {more}
      {isActive ? (
        <ActionButton label="Record measurement" variant="quiet" onPress={() => onSheet({ kind: "record" })} />
      ) : (
        <Note text={measurementCopy.archived} />
      )}
      {sheet?.kind === "record" || sheet?.kind === "correct" ? (
        <MeasurementSheet businessId={businessId} memberId={memberId} entry={sheet.kind === "correct" ? sheet.entry : null} onClose={close} />
      ) : null}
      {sheet?.kind === "revisions" ? <RevisionHistory businessId={businessId} memberId={memberId} entry={sheet.entry} onClose={close} /> : null}
    </>
  );
}

function LatestValues({ entries }: { entries: readonly MemberMeasurement[] }) {
  const [latest] = entries;
  // Without entries there is no heading either; the note above says that there are none.
  if (!latest) return null;
  return (
    <>
      <ThemedText kind="label" strong>{`Latest · ${formatDayShort(latest.measuredOn)}`}</ThemedText>
      {latestValues(entries).map(({ key, label, value }) => (
        <Row key={key} label={label} value={value} />
      ))}
    </>
  );
}
