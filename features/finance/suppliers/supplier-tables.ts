import { SUPPLIER_FINANCE_CATEGORIES, SUPPLIER_FINANCE_EVIDENCE_KINDS, type SupplierFinanceCategory } from "@/contracts/suppliers/supplier-values";
import { moneyMethodLabel } from "@/features/finance/kit/money-words";

export const SUPPLIER_TABS = [
  { value: "bills", label: "Bills" },
  { value: "payouts", label: "Payouts" },
  { value: "credits", label: "Credits" },
  { value: "claims", label: "Claims" },
  { value: "summary", label: "Summary" },
  { value: "suppliers", label: "Suppliers" },
] as const;

export type SupplierTab = (typeof SUPPLIER_TABS)[number]["value"];

/** The overview names the same categories in other words. */
export const SUPPLIER_CATEGORY_LABELS: Record<SupplierFinanceCategory, string> = {
  salary: "Salary",
  equipment: "Equipment",
  maintenance: "Maintenance",
  gym_subscription: "Gym subscription",
  water: "Water",
  electricity: "Electricity",
  cleaning: "Cleaning",
  other: "Other",
};

export const SUPPLIER_CATEGORIES = SUPPLIER_FINANCE_CATEGORIES.map((value) => ({ value, label: SUPPLIER_CATEGORY_LABELS[value] }));

/** How money reaches a supplier or a member of staff; transfers come first, as the most usual. */
export const SUPPLIER_MONEY_METHODS = (["bank_transfer", "upi", "card_terminal", "cash"] as const).map((value) => ({ value, label: moneyMethodLabel(value) }));

/** What proves money that did not pass through a drawer. */
export const SUPPLIER_EVIDENCE_KINDS = SUPPLIER_FINANCE_EVIDENCE_KINDS.map((value) => ({ value, label: moneyMethodLabel(value) }));

/** A server newer than this phone may know further categories. */
export function categoryLabel(category: string): string {
  return (SUPPLIER_CATEGORY_LABELS as Partial<Record<string, string>>)[category] ?? category;
}
