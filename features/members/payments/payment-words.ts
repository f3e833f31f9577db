import { confirmedTotal, formatMoney, type MemberPayment } from "@/features/members/member-money";
import { gymTimeZone } from "@/ui/text/gym-time-zone";

type Amounts = Pick<MemberPayment, "status" | "amountMinor">;

/** What is confirmed, in the currency of the newest entry, and how much still waits. */
export function paymentSummary(payments: readonly Amounts[], currency: string): string {
  const count = (wanted: MemberPayment["status"]) => payments.filter(({ status }) => status === wanted).length;
  const confirmed = count("confirmed");
  const awaiting = count("pending");
  const total = `${formatMoney(confirmedTotal(payments), currency)} confirmed in ${confirmed} ${confirmed === 1 ? "payment" : "payments"}`;
  return (confirmed === 0 ? "No confirmed payment yet" : total) + (awaiting > 0 ? ` · ${awaiting} awaiting` : "");
}

/** The month of an entry in the phone's language; null for a time that cannot be read. */
export function monthHeading(instant: string): string | null {
  const time = new Date(instant);
  return Number.isNaN(time.getTime()) ? null : time.toLocaleDateString(undefined, { month: "long", year: "numeric", timeZone: gymTimeZone() });
}

export function paymentReferences({ acknowledgementReference, externalReference, receiptReference }: Partial<MemberPayment>): string {
  const reference = externalReference || receiptReference;
  return `ACK ${acknowledgementReference || "—"}${reference ? ` · Ref ${reference}` : ""}`;
}
