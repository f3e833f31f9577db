/*
 * Draws the filter and the row count above a day's visits. The parent owns the filter and counts
 * the rows, so no state is kept here.
 */
import { type ArrivalFilter, arrivalFilterLabels } from "@/features/attendance/attendance-labels";
import { offlineProvenanceNote } from "@/features/attendance/attendance-notes";
import { Panel } from "@/ui/blocks/panel";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";

type ArrivalsLogProps = {
  filter: ArrivalFilter;
  onFilter: (filter: ArrivalFilter) => void;
  /** The day has no visits at all. */
  isEmptyDay: boolean;
  /** How many the filter leaves. */
  rows: number;
};

/**
 * The choices stand in the order of the labels object. Object.entries types its keys as plain
 * strings, hence the cast.
 */
const FILTERS = Object.entries(arrivalFilterLabels).map(([value, label]) => ({ value: value as ArrivalFilter, label }));

/** Stands above the day's visits. */
export function ArrivalsLog({ filter, onFilter, isEmptyDay, rows }: ArrivalsLogProps) {
  // isEmptyDay matters only at zero rows, where it tells a day without visits from a filter that
  // leaves none.
  return (
    <Panel title="Arrivals log" info={[offlineProvenanceNote, "Corrections are appended with a reason; nothing is rewritten silently."]}>
      <Choices name="Shown arrivals" options={FILTERS} selected={filter} onSelect={onFilter} />
      <Note text={`${rows} ${rows === 1 ? "row" : "rows"} · ${arrivalFilterLabels[filter]}`} />
      {rows === 0 ? <ThemedText kind="body">{isEmptyDay ? "No arrivals for this date." : "No arrival matches this filter for this day."}</ThemedText> : null}
    </Panel>
  );
}
