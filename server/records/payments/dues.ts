import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { Records } from "@/server/store/records";
import { sumOf, totalOf } from "@/server/store/sums";
import { type Invoice, invoices, outstandingAmount } from "./invoices";
import { isOpenReport, paymentReports, payments, unusedAdvance } from "./payments";

type Sum = { currency: CurrencyCode; amountMinor: number };

/** What a member can be asked for: what they owe, less all that they have paid, or say they have, and that no invoice has taken yet. */
export function duesToAskFor(records: Records, memberId: string, isKnown: (invoice: Invoice) => boolean = () => true): Sum[] {
  const reports = records.where(paymentReports, { memberId }).filter(isOpenReport);
  const paid: Sum[] = [
    ...reports.map(({ currency, amountMinor, confirmedAmountMinor }) => ({ currency, amountMinor: amountMinor - confirmedAmountMinor })),
    ...records.where(payments, { memberId }).map((payment) => ({ currency: payment.currency, amountMinor: unusedAdvance(records, payment) })),
  ];
  return [...Map.groupBy(records.where(invoices, { memberId }).filter(isKnown), ({ currency }) => currency)].flatMap(([currency, billed]) => {
    const owed = sumOf(billed, (invoice) => outstandingAmount(records, invoice));
    const amountMinor = owed - totalOf(paid.filter((sum) => sum.currency === currency));
    return amountMinor > 0 ? { currency, amountMinor } : [];
  });
}
