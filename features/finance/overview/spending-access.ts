import type { SpendingSummary } from "./spending-year";

/** What the caller's rights let the server count. The right to invoices plays no part. */
type Access = Pick<SpendingSummary["access"], "payments" | "cash" | "suppliers" | "claims">;

const SOURCES: readonly [right: keyof Access, name: string][] = [
  ["cash", "Cash expenses"],
  ["suppliers", "Supplier payouts"],
  ["claims", "Reimbursements"],
  ["payments", "Money in"],
];

export function spendingAccessDenied(access: Access): boolean {
  return SOURCES.every(([right]) => !access[right]);
}

/** What was kept is only true when all of it was counted. */
export function spendingNetKeptVisible(access: Access): boolean {
  return SOURCES.every(([right]) => access[right]);
}

export function spendingHiddenNote(access: Access): string | null {
  const hidden = SOURCES.filter(([right]) => !access[right]).map(([, name]) => name);
  const last = hidden.pop();
  if (!last) return null;
  return hidden.length > 0 ? `${hidden.join(", ")} and ${last} are not available with your permissions.` : `${last} is not available with your permissions.`;
}
