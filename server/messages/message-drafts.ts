/*
 * Writes the text of a message to one member from a fixed template and hands it back without
 * sending it. The member lookup and the daily limit come first; then the member's periods, the
 * dues and the sender's note become facts, which the template for the asked language and purpose
 * turns into text. What stays behind is a count of drafts per business date.
 */
import { MESSAGE_DRAFT_MAX_LENGTH } from "@/contracts/messages/message-draft-values";
import type { GymCall } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { members } from "@/server/records/members/member";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { latestEnding } from "@/server/records/members/membership-summary";
import { duesToAskFor } from "@/server/records/payments/dues";
import { amountText } from "@/server/store/amount-text";
import type { BusinessDate } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";
import { refuse } from "@/server/store/refusal";
import { INVOICE_RIGHTS, PAYMENT_RIGHTS, whereHolds } from "@/server/team/finance-rights";
import { MESSAGE_TEMPLATES, type MessageFacts } from "./message-templates";

/** How many drafts a gym got on one business date (the id). */
type DraftCount = { id: string; count: number };

const draftCounts = recordKind<DraftCount>("draftCounts");

const DRAFTS_A_DAY = 20;

export const messageDraftsFamily = family("messageDrafts", {
  draft: {
    run: (call, { memberId, purpose, language, note }) => {
      const { records, gym, today } = call;
      const member = records.need(members, memberId, "member not found");
      // The date is the id, so a new business date has no record yet and starts at 0. At a count
      // of 19 the draft goes through and 20 is stored; at 20 the call is refused.
      const count = records.get(draftCounts, today)?.count ?? 0;
      if (count >= DRAFTS_A_DAY) refuse(429, "the daily limit of drafts is reached");
      records.put(draftCounts, { id: today, count: count + 1 });
      const lastDay = latestEnding(records.where(membershipPeriods, { memberId }))?.lastValidDate ?? null;
      const written = lastDay && dayText(lastDay, language === "hi" ? "hi-IN" : "en-IN");
      // The last day itself still lies ahead: when it equals today, endsOn is set and endedOn
      // stays null. So at most one of them holds a date, and both are null for a member without
      // periods.
      const facts: MessageFacts = {
        name: member.displayName.split(/\s+/)[0] ?? member.displayName,
        gym: gym.name,
        endsOn: lastDay && lastDay >= today ? written : null,
        endedOn: lastDay && lastDay < today ? written : null,
        due: amountDue(call, memberId),
        note: note ?? null,
      };
      // A long note can exceed the limit, and the cut takes the end of the text.
      return { text: MESSAGE_TEMPLATES[language][purpose](facts).slice(0, MESSAGE_DRAFT_MAX_LENGTH), source: "template" };
    },
  },
});

function dayText(date: BusinessDate, locale: string): string {
  // A date without a time is read as midnight UTC. Formatting it in a zone west of UTC would show
  // the day before.
  return new Intl.DateTimeFormat(locale, { day: "numeric", month: "long", year: "numeric", timeZone: "UTC" }).format(new Date(date));
}

/** By the invoices that the caller may read of; null where that is nothing. Two currencies can't be added up. */
function amountDue(call: GymCall, memberId: string): string | null {
  const dues = duesToAskFor(call.records, memberId, whereHolds(call, [...INVOICE_RIGHTS, ...PAYMENT_RIGHTS]));
  // No dues join to an empty string, which becomes null here so that the template takes its
  // wording without an amount.
  return dues.map(({ amountMinor, currency }) => amountText(amountMinor, currency)).join(" + ") || null;
}
