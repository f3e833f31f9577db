/*
 * Declares the follow-up notes kept against unresolved payment reports: adding one, reading a
 * report's timeline, and reading the queue of reports. A single event shape is used for the answer
 * to an addition, the timeline and the latest entry in the queue. Dates pass a pattern first and
 * then one check of range and calendar; a text that fails the pattern is let through that second
 * check on purpose, so it does not raise a second complaint.
 */
import * as v from "valibot";
import { isRealCalendarDate } from "@/contracts/fields/calendar-date";
import { declare } from "@/contracts/fields/declare";
import { currencySchema, instant, nonNegativeInteger, positiveInteger, text, uuidText } from "@/contracts/fields/fields";
import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import { requestKeyWithoutNul, trimmedTextWithoutNul } from "./payment-fields";
import { FOLLOW_UP_NOTE_MAX, FOLLOW_UP_QUEUE_LIMIT, FOLLOW_UP_TIMELINE_LIMIT } from "./payment-follow-up-limits";
import { REPORTED_PAYMENT_METHODS } from "./payment-methods";

/** One message covers the range and the calendar; a text of the wrong form has none. */
export const membershipPaymentFollowUpDate = v.pipe(
  v.string(),
  v.regex(DATE_PATTERN),
  v.check((value) => !DATE_PATTERN.test(value) || (value >= "2000-01-01" && value <= "2100-12-31" && isRealCalendarDate(value)), "invalid follow-up date"),
);

/**
 * nextFollowUpOn may be a date, null or left out. The allowed range includes both ends and is
 * compared as text, which works because the year comes first: 1999-12-31 sorts before 2000-01-01
 * and is refused. The note's length limit is the same constant that bounds the stored event.
 */
export const membershipPaymentFollowUpInput = v.strictObject({
  reportId: uuidText,
  note: trimmedTextWithoutNul(FOLLOW_UP_NOTE_MAX, "note cannot contain NUL"),
  nextFollowUpOn: v.nullish(membershipPaymentFollowUpDate),
  requestKey: requestKeyWithoutNul("request key cannot contain NUL"),
});

const membershipPaymentFollowUpEvent = v.object({
  id: uuidText,
  reportId: uuidText,
  note: text(1, FOLLOW_UP_NOTE_MAX),
  nextFollowUpOn: v.nullable(membershipPaymentFollowUpDate),
  recordedByAssignmentId: uuidText,
  recordedAt: instant,
});

/**
 * replayed tells a repeated requestKey's answer apart from a newly appended note.
 */
export const membershipPaymentFollowUpOutput = v.object({ followUp: membershipPaymentFollowUpEvent, replayed: v.boolean() });

const membershipPaymentFollowUpTimelineInput = v.strictObject({ reportId: uuidText });

/**
 * The date at the top stands for the report as a whole, while each event keeps the date given with
 * it. Events beyond the limit fail validation instead of being cut, so the list must be shortened
 * first and truncated set.
 */
export const membershipPaymentFollowUpTimelineOutput = v.object({
  reportId: uuidText,
  nextFollowUpOn: v.nullable(membershipPaymentFollowUpDate),
  followUpDue: v.boolean(),
  events: v.pipe(v.array(membershipPaymentFollowUpEvent), v.maxLength(FOLLOW_UP_TIMELINE_LIMIT)),
  truncated: v.boolean(),
});

/**
 * remainingAmountMinor must be positive, so a fully confirmed report cannot appear. Of 5000
 * reported, 2000 confirmed leaves 3000 and fits; 5000 confirmed leaves 0 and fails. A report
 * without notes has a count of 0 and a null latestFollowUp.
 */
export const membershipPaymentFollowUpQueueOutput = v.object({
  reports: v.pipe(
    v.array(
      v.object({
        id: uuidText,
        memberNumber: v.string(),
        memberName: v.string(),
        receivingBranchId: uuidText,
        receivingBranchName: v.string(),
        amountMinor: positiveInteger,
        confirmedAmountMinor: nonNegativeInteger,
        remainingAmountMinor: positiveInteger,
        currency: currencySchema,
        method: v.picklist(REPORTED_PAYMENT_METHODS),
        reportedAt: instant,
        acknowledgementReference: v.string(),
        status: v.picklist(["pending", "partially_confirmed"]),
        nextFollowUpOn: v.nullable(membershipPaymentFollowUpDate),
        followUpDue: v.boolean(),
        followUpCount: nonNegativeInteger,
        latestFollowUp: v.nullable(membershipPaymentFollowUpEvent),
      }),
    ),
    v.maxLength(FOLLOW_UP_QUEUE_LIMIT),
  ),
  truncated: v.boolean(),
});

/**
 * Adding and reading the timeline share one path and differ by method. The reportId in that path
 * is also a key of both inputs, so the two names must change together.
 */
export const membershipPaymentFollowUpsContract = {
  add: declare({
    method: "POST",
    path: "/membership-payment-reports/{reportId}/follow-ups",
    successStatus: 201,
    summary: "Append a follow-up note and optional next follow-up date to an unresolved payment report",
    input: membershipPaymentFollowUpInput,
    output: membershipPaymentFollowUpOutput,
  }),
  timeline: declare({
    method: "GET",
    path: "/membership-payment-reports/{reportId}/follow-ups",
    summary: "List the most recent follow-up events for a payment report, newest first",
    input: membershipPaymentFollowUpTimelineInput,
    output: membershipPaymentFollowUpTimelineOutput,
  }),
  queue: declare({
    method: "GET",
    path: "/membership-payment-follow-ups/queue",
    summary: "List unresolved payment reports oldest first with bounded follow-up status",
    output: membershipPaymentFollowUpQueueOutput,
  }),
};
