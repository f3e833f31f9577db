import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type SpendingSectionProps = {
  context: FinanceSectionContext;
  /** "UTC" and "INR" until the gym's profile is read. */
  timezone: string;
  currency: string;
};

export function SpendingSection(_props: SpendingSectionProps) {
  return <NotBuiltYet title="Spending" />;
}
