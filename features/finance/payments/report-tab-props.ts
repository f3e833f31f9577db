import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import type { AmendableQuery } from "@/ui/loading/online-query";
import type { PaymentReport } from "./payment-report";

/** What each tab of a report's sheet gets. */
export type ReportTabProps = {
  context: FinanceSectionContext;
  report: PaymentReport;
  /** Changes the list of open reports. */
  amend: AmendableQuery<PaymentReport[]>["amend"];
  host: FormHost;
};
