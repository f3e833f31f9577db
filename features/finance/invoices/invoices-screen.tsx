import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type InvoicesScreenProps = {
  context: FinanceSectionContext;
  /** Another number asks for the newest invoices; answer with `reload`, so that an open sheet keeps its entries. */
  refreshSignal: number;
};

export function InvoicesScreen(_props: InvoicesScreenProps) {
  return <NotBuiltYet title="Invoices" />;
}
