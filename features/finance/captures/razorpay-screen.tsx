/*
 * Draws the shared not-built-yet block under the title Razorpay and reads nothing from its props.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";

type RazorpayScreenProps = { context: FinanceSectionContext };

export function RazorpayScreen(_props: RazorpayScreenProps) {
  return <NotBuiltYet title="Razorpay" />;
}
