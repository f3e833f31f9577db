import { MESSAGE_DRAFT_MAX_LENGTH } from "@/contracts/messages/message-draft-choices";
import { family } from "@/server/calls/family";
import { members } from "@/server/records/members/members";
import { membershipPeriods } from "@/server/records/members/membership-periods";
import { invoices, outstandingAmount } from "@/server/records/payments/invoices";
import { amountText } from "@/server/store/amount-text";
import type { BusinessDate } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";
import { MESSAGE_TEMPLATES, type MessageFacts } from "./message-templates";

/** How many drafts a gym got on one business date (the id). */
type DraftCount = { id: string; count: number };

const draftCounts = recordKind<DraftCount>("draftCounts");

const DRAFTS_A_DAY = 20;

export const messageDraftsFamily = family("messageDrafts", {
  draft: {
    run: ({ records, gym, today }, { memberId, purpose, language, note }) => {
      const member = records.need(members, memberId, "member not found");
      const count = records.get(draftCounts, today)?.count ?? 0;
      if (count >= DRAFTS_A_DAY) refuse(429, "the daily limit of drafts is reached");
      records.put(draftCounts, { id: today, count: count + 1 });
      const lastDay = lastValidDate(records, memberId);
      const written = lastDay && dayText(lastDay, language === "hi" ? "hi-IN" : "en-IN");
      const facts: MessageFacts = {
        name: member.displayName.split(/\s+/)[0] ?? member.displayName,
        gym: gym.name,
        endsOn: lastDay && lastDay >= today ? written : null,
        endedOn: lastDay && lastDay < today ? written : null,
        due: amountDue(records, memberId),
        note: note ?? null,
      };
      return { text: MESSAGE_TEMPLATES[language][purpose](facts).slice(0, MESSAGE_DRAFT_MAX_LENGTH), source: "template" };
    },
  },
});

function lastValidDate(records: Records, memberId: string): BusinessDate | null {
  const dates = records.where(membershipPeriods, { memberId }).map((period) => period.lastValidDate);
  return dates.sort().at(-1) ?? null;
}

function dayText(date: BusinessDate, locale: string): string {
  return new Intl.DateTimeFormat(locale, { day: "numeric", month: "long", year: "numeric", timeZone: "UTC" }).format(new Date(date));
}

/** The oldest invoice that still owes money says what is due: amounts of two currencies can't be added up. */
function amountDue(records: Records, memberId: string): string | null {
  const owing = records.where(invoices, { memberId }).find((invoice) => outstandingAmount(records, invoice) > 0);
  return owing ? amountText(outstandingAmount(records, owing), owing.currency) : null;
}
