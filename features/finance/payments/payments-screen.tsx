import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type PaymentsScreenProps = {
  context: FinanceSectionContext;
  /** The payment report that the link into the tab named. */
  initialSelectedId?: string;
  /** Another number asks for the newest reports; answer with `reload`, so that an open sheet keeps its entries. */
  refreshSignal: number;
};

export function PaymentsScreen(_props: PaymentsScreenProps) {
  return <NotBuiltYet title="Payments" />;
}
