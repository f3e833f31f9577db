/*
 * Keeps the notes that staff make while they wait for reported money, and works out when to ask
 * again. No due date is stored on the report: followUpsOf derives it from the notes at each
 * reading, for the timeline of one report and for each row of the queue. Adding a note therefore
 * just appends a record, and the next reading shows its effect.
 */
import { FOLLOW_UP_QUEUE_LIMIT, FOLLOW_UP_TIMELINE_LIMIT } from "@/contracts/payments/payment-follow-up-limits";
import type { ReportedPaymentMethod } from "@/contracts/payments/payment-methods";
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { isOpenReport, type PaymentReport, paymentFollowUps } from "@/server/records/payments/payments";
import { businessDateAt } from "@/server/store/business-dates";
import { neededOpenReport, neededReport, openReports, reportAnswer } from "./payment-answers";
import { seesAnyPayments, seesReport } from "./payment-rights";

export const membershipPaymentFollowUpsFamily = family("membershipPaymentFollowUps", {
  add: {
    allow: seesReport,
    key: { field: "requestKey" },
    run: (call, { reportId, note, nextFollowUpOn = null }) => {
      const { records, now, assignment } = call;
      // Called for its refusal alone: a closed report takes no notes.
      neededOpenReport(records, reportId);
      const event = { id: crypto.randomUUID(), reportId, note, nextFollowUpOn, recordedByAssignmentId: assignment.id, recordedAt: now };
      return { followUp: records.put(paymentFollowUps, event), replayed: false };
    },
  },

  timeline: {
    allow: seesReport,
    run: (call, { reportId }) => {
      const { events, ...next } = followUpsOf(call, neededReport(call.records, reportId));
      // Cut after the next date was worked out, so a date in a note beyond the limit still counts.
      return { reportId, ...next, events: events.slice(0, FOLLOW_UP_TIMELINE_LIMIT), truncated: events.length > FOLLOW_UP_TIMELINE_LIMIT };
    },
  },

  queue: {
    allow: seesAnyPayments,
    run: (call) => {
      // Online money is no promise: nobody has to be asked for it.
      const waiting = openReports(call).filter(({ method }) => method !== "razorpay");
      return { reports: waiting.slice(0, FOLLOW_UP_QUEUE_LIMIT).map((report) => queueRow(call, report)), truncated: waiting.length > FOLLOW_UP_QUEUE_LIMIT };
    },
  },
});

/** The date that was set last stands until something is noted on that day or later, or the report is closed. */
function followUpsOf({ records, gym, today }: GymCall, report: PaymentReport) {
  const events = records.where(paymentFollowUps, { reportId: report.id }).toReversed();
  const [newest] = events;
  const date = events.find(({ nextFollowUpOn }) => nextFollowUpOn !== null)?.nextFollowUpOn ?? null;
  // With 5 March as the date, an undated note on 4 March changes nothing and one on 5 March ends
  // it. If the newest note has a date, that date stands. The time of the note is turned into a day
  // of the gym's timezone before comparing.
  const isDone = date !== null && newest?.nextFollowUpOn === null && businessDateAt(newest.recordedAt, gym.timezone) >= date;
  const nextFollowUpOn = isDone || !isOpenReport(report) ? null : date;
  return { events, nextFollowUpOn, followUpDue: nextFollowUpOn !== null && nextFollowUpOn <= today };
}

/**
 * The casts hold for the queue alone, which passes open reports and has left out the online ones.
 */
function queueRow(call: GymCall, report: PaymentReport) {
  const { memberId: _, reportedMoneyAt: __, reportedExternalReference: ___, referenceKind: ____, method, status, ...row } = reportAnswer(call.records, report);
  const { events, ...next } = followUpsOf(call, report);
  return {
    ...row,
    ...next,
    method: method as ReportedPaymentMethod,
    status: status as "pending" | "partially_confirmed",
    followUpCount: events.length,
    latestFollowUp: events[0] ?? null,
  };
}
