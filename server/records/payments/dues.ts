import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { Records } from "@/server/store/records";
import { sumOf } from "@/server/store/sums";
import { type Invoice, invoices, outstandingAmount } from "./invoices";
import { isOpenReport, paymentReports } from "./payments";

type Due = { currency: CurrencyCode; amountMinor: number };

/** What a member can be asked for: all that they owe, less what they say they have paid, as long as nobody has decided on that. */
export function duesToAskFor(records: Records, memberId: string, isKnown: (invoice: Invoice) => boolean = () => true): Due[] {
  const reports = records.where(paymentReports, { memberId }).filter(isOpenReport);
  return [...Map.groupBy(records.where(invoices, { memberId }).filter(isKnown), ({ currency }) => currency)].flatMap(([currency, billed]) => {
    const owed = sumOf(billed, (invoice) => outstandingAmount(records, invoice));
    const reported = reports.filter((report) => report.currency === currency);
    const amountMinor = owed - sumOf(reported, (report) => report.amountMinor - report.confirmedAmountMinor);
    return amountMinor > 0 ? { currency, amountMinor } : [];
  });
}
