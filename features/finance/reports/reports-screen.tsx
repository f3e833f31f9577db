import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type ReportsScreenProps = { context: FinanceSectionContext };

export function ReportsScreen(_props: ReportsScreenProps) {
  return <NotBuiltYet title="Reports" />;
}
