import { type FinanceCapability, financeAreaCapabilities } from "@/contracts/team/finance-capability-keys";
import { type GymCall, holdsRight } from "@/server/calls/call";
import { branches } from "@/server/records/gyms";
import type { StaffAssignment } from "@/server/records/team/staff";
import type { Records } from "@/server/store/records";

export const {
  Invoices: INVOICE_RIGHTS,
  Payments: PAYMENT_RIGHTS,
  Cash: CASH_RIGHTS,
  Supplier: SUPPLIER_RIGHTS,
  Claims: CLAIM_RIGHTS,
} = financeAreaCapabilities;

/** Asks the questions below about somebody else than the caller. */
export function rightsOf(records: Records, assignment: StaffAssignment): Pick<GymCall, "holds" | "records"> {
  return { records, holds: (right, branchId) => holdsRight(records, assignment, right, branchId) };
}

/** Whether the caller holds one of the rights at that branch. */
export function holdsOneOf({ holds }: Pick<GymCall, "holds">, rights: readonly FinanceCapability[], branchId: string): boolean {
  return rights.some((right) => holds(right, branchId));
}

/** Tells of each row whether the caller holds one of the rights at its branch; for long lists, since it looks each branch up once. */
export function whereHolds(call: Pick<GymCall, "holds">, rights: readonly FinanceCapability[]): (row: { branchId: string }) => boolean {
  const known = new Map<string, boolean>();
  return ({ branchId }) => {
    const allowed = known.get(branchId) ?? holdsOneOf(call, rights, branchId);
    known.set(branchId, allowed);
    return allowed;
  };
}

/** Whether the caller holds one of the rights at one branch at least. */
export function holdsAnywhere({ holds, records }: Pick<GymCall, "holds" | "records">, ...rights: readonly FinanceCapability[]): boolean {
  return rights.some((right) => holds(right, null) || records.all(branches).some(({ id }) => holds(right, id)));
}
