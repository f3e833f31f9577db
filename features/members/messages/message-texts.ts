/*
 * Builds the ready text for each purpose from whatever is known about the member. Missing values
 * become empty strings, each branch lists its parts in order, and the joining step drops the empty
 * ones, so an unknown gym or date shortens or rewords the text. Dates and money are formatted by
 * functions that the caller passes in.
 */
import type { WhatsappPurpose } from "./message-purposes";

export type WhatsappMessageValues = {
  memberName?: string | null;
  gymName?: string | null;
  planName?: string | null;
  /** A business date. */
  endDate?: string | null;
  outstandingMinor?: number | null;
  currency?: string | null;
};

export type WhatsappMessageFormatters = { formatDate: (date: string) => string; formatMoney: (minor: number, currency: string) => string };

/** The ready text of a purpose, in sentences that leave out what is not known. */
export function buildWhatsappMessage(purpose: WhatsappPurpose, values: WhatsappMessageValues, { formatDate, formatMoney }: WhatsappMessageFormatters): string {
  // " Asha Rao " gives "Asha". A blank name splits into one empty string, which selects the plain
  // "Hi,".
  const firstName = trimmed(values.memberName).split(/\s/)[0];
  const greeting = firstName ? `Hi ${firstName},` : "Hi,";
  const gym = trimmed(values.gymName);
  const plan = trimmed(values.planName);
  // A blank date stays an empty string and never reaches formatDate; that also selects the wording
  // without a date.
  const date = trimmed(values.endDate) && formatDate(trimmed(values.endDate));
  const membership = plan ? `Your ${plan} membership` : "Your membership";
  const thisIs = gym && `This is ${gym}.`;
  switch (purpose) {
    case "renewal_reminder":
      return sentences(
        greeting,
        thisIs,
        date ? `${membership} ends on ${date}.` : `${membership} is up for renewal.`,
        "Reply here to renew or ask us anything.",
      );
    case "payment_due": {
      // Null, zero and negative amounts all lead to the sentence that names no sum.
      const due = values.outstandingMinor ?? 0;
      const pending =
        due > 0 ? `An amount of ${formatMoney(due, values.currency ?? "INR")} is pending on your account.` : "You have a payment pending on your account.";
      return sentences(greeting, thisIs, pending, "Reply here once paid or if you need help.");
    }
    case "plan_expired":
      return sentences(greeting, thisIs, date ? `${membership} ended on ${date}.` : `${membership} has ended.`, "Reply here to restart it.");
    case "welcome":
      return sentences(greeting, gym ? `Welcome to ${gym}!` : "Welcome!", "We're glad to have you with us. Reply here for anything you need.");
    case "birthday":
      return sentences(greeting, "Happy birthday!", "Have a wonderful day.", gym && `— Team ${gym}`);
    case "missed_you":
      return sentences(greeting, gym ? `We miss you at ${gym}.` : "We have not seen you in a while.", "Drop in this week — reply here and we'll set you up.");
    case "custom":
      // Bypasses the joining to keep the space at the end, so that typing can go straight on.
      // Without a name the field starts empty.
      return firstName ? `Hi ${firstName}, ` : "";
  }
}

const trimmed = (text: string | null | undefined) => text?.trim() ?? "";

const sentences = (...parts: string[]) => parts.filter(Boolean).join(" ");
