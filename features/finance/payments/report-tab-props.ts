import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import type { PaymentReport } from "./payment-report";

/** What each tab of a report's sheet gets. */
export type ReportTabProps = {
  context: FinanceSectionContext;
  report: PaymentReport;
  host: FormHost;
};
