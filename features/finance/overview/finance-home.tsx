import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type FinanceHomeProps = {
  context: FinanceSectionContext;
  onOpenOpeningBalances: () => void;
  /** Opens another section by its id; an unknown one changes nothing. */
  onOpenSection: (id: string) => void;
};

export function FinanceHome(_props: FinanceHomeProps) {
  return <NotBuiltYet title="Overview" />;
}
