/*
 * Draws a form for a new note with an optional next date and, below it, the notes recorded so far.
 * The draft, the attempt and the history query come from useFollowUps, and this component only
 * lays them out. While the form holds an attempt the history is not drawn, and it returns once
 * there is none.
 */
import { AttemptForm } from "@/features/finance/kit/attempt/attempt-form";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatDay, formatDayOf } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import type { ReportTabProps } from "./report-tab-props";
import { useFollowUps } from "./use-follow-ups";

/** What was agreed with the member about an open report, and when to ask again. */
export function FollowUps(props: ReportTabProps) {
  // The note here is the draft in the form. The rows of the history take a note out of their own
  // event, which hides this one inside the map. A row shows its next date if it has one, otherwise
  // the day it was recorded.
  const { note, setNote, nextDate, setNextDate, timeline, form, write, host, add } = useFollowUps(props);
  return (
    <>
      <AttemptForm action="Follow-up" form={form} write={write} host={host} button={<ActionButton label="Add follow-up" onPress={add} />}>
        <FinanceField label="Follow-up note" placeholder="What was agreed with the member" maxLength={1000} value={note} onChangeText={setNote} />
        <FinanceField
          label="Next follow-up date (YYYY-MM-DD, optional)"
          dateForm="YYYY-MM-DD"
          placeholder="2026-11-23"
          value={nextDate}
          onChangeText={setNextDate}
        />
      </AttemptForm>
      {form.attempt ? null : (
        <QueryPanel query={timeline} what="follow-up history" section="Finance">
          {(events) =>
            events.length === 0 ? (
              <Note text="No follow-ups recorded yet." />
            ) : (
              <ListCard>
                {events.map(({ id, note, nextFollowUpOn, recordedAt }) => (
                  <RecordRow key={id} title={note} meta={nextFollowUpOn ? `Next ${formatDay(nextFollowUpOn)}` : formatDayOf(recordedAt)} />
                ))}
              </ListCard>
            )
          }
        </QueryPanel>
      )}
    </>
  );
}
