import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type CashScreenProps = { context: FinanceSectionContext };

export function CashScreen(_props: CashScreenProps) {
  return <NotBuiltYet title="Cash" />;
}
