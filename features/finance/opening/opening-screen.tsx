/*
 * Shows only a placeholder titled "Opening balances"; the context it is given is not used.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type OpeningScreenProps = { context: FinanceSectionContext };

export function OpeningScreen(_props: OpeningScreenProps) {
  return <NotBuiltYet title="Opening balances" />;
}
