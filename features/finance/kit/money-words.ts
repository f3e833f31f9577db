import { paymentMethodWords } from "@/ui/text/payment-methods";
import type { StatusTone } from "@/ui/theme/theme";

const TONES: Partial<Record<string, StatusTone>> = {
  active: "success",
  open: "success",
  confirmed: "success",
  reimbursed: "success",
  pending: "warning",
  reported: "warning",
  awaiting_bill: "warning",
  partially_confirmed: "pending",
  partially_reimbursed: "pending",
  disputed: "pending",
  voided: "neutral",
  cancelled: "neutral",
  closed: "neutral",
  written_off: "neutral",
};

/** Payment methods, kinds of evidence and kinds of cash movements. */
const METHODS: Partial<Record<string, string>> = {
  ...paymentMethodWords,
  bank_record: "Bank record",
  merchant_record: "Merchant record",
  terminal_record: "Terminal record",
  expense: "Expense",
  expense_return: "Expense return",
  deposit_removal: "Deposit removal",
  deposit_return: "Deposit return",
  manual_inflow: "Manual inflow",
  manual_outflow: "Manual outflow",
};

/** The state "pending" is a warning; the tone "pending" marks what is partly done or disputed. */
export function statusTone(status: string): StatusTone {
  return TONES[status] ?? "info";
}

/** "awaiting_bill" reads "Awaiting bill". */
export function statusLabel(status: string): string {
  const words = status.replaceAll("_", " ");
  return words.charAt(0).toUpperCase() + words.slice(1);
}

export function moneyMethodLabel(method: string | null | undefined): string {
  if (!method) return "Unknown";
  return METHODS[method] ?? statusLabel(method);
}
