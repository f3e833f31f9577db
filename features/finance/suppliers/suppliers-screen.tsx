import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type SuppliersScreenProps = { context: FinanceSectionContext };

export function SuppliersScreen(_props: SuppliersScreenProps) {
  return <NotBuiltYet title="Suppliers" />;
}
