/*
 * Turns the typed note and date of a follow-up into either one problem to show or a payload with
 * the rows that sum it up.
 */
import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { formatDay } from "@/ui/text/display-dates";

export type FollowUpPayload = { note: string; nextFollowUpOn?: string };

/** Checks only how the date is written: which days exist is for the server to say. */
export function prepareFollowUp(draft: { note: string; nextDate: string }, acknowledgementReference: string): PreparedWrite<FollowUpPayload> {
  const note = draft.note.trim();
  // Trimmed before it is tested, so a date of mere blanks counts as none. The payload then has no
  // nextFollowUpOn key at all, instead of an empty text.
  const nextFollowUpOn = draft.nextDate.trim();
  if (!note) return { problem: "Enter the follow-up note." };
  if (nextFollowUpOn && !DATE_PATTERN.test(nextFollowUpOn)) return { problem: "Enter the next date as YYYY-MM-DD, or leave it blank." };
  return {
    payload: nextFollowUpOn ? { note, nextFollowUpOn } : { note },
    rows: [
      { label: "Report", value: acknowledgementReference },
      { label: "Note", value: note },
      ...(nextFollowUpOn ? [{ label: "Next follow-up", value: formatDay(nextFollowUpOn) }] : []),
    ],
  };
}
