import type { ApiClient } from "@/api/staff-api";
import { INVOICE_READ_CAPABILITY, PAYMENT_QUEUE_CAPABILITIES } from "@/contracts/team/finance-capability-keys";
import type { StaffRole } from "@/features/frame/role-rights";

/** Which money figures a staff member may see here, and of which branches. The server decides what each read returns. */

export type FinanceGrant = Awaited<ReturnType<ApiClient["financeCapabilities"]["mine"]>>["grants"][number];

/** What is known of the caller's grants. The owner needs none. */
export type GrantReadState = {
  /** Empty until they are loaded. */
  grants: readonly FinanceGrant[];
  pending: boolean;
  failed: boolean;
};

export type MoneyAccess = { outstanding: boolean; paymentReports: boolean };

/** The whole gym, the listed branches, or nothing. A text, so that a read can start again when it changes. */
export type FinanceReadScope = "all" | `branches:${string}` | "none";
export type MoneyReadScopes = { outstanding: FinanceReadScope; paymentReports: FinanceReadScope };

export type MoneyGate = { access: MoneyAccess; showMoney: boolean; scopes: MoneyReadScopes };

/** Closed until a non-owner's grants are known. */
export function financeMoneyGate(role: StaffRole, { grants, pending, failed }: GrantReadState): MoneyGate {
  const scopes = financeReadScopes(role, grants);
  const isKnown = role === "owner" || !(pending || failed);
  const access = { outstanding: isKnown && scopes.outstanding !== "none", paymentReports: isKnown && scopes.paymentReports !== "none" };
  return { access, showMoney: access.outstanding || access.paymentReports, scopes };
}

export function financeReadScopes(role: StaffRole, grants: readonly FinanceGrant[]): MoneyReadScopes {
  if (role === "owner") return { outstanding: "all", paymentReports: "all" };
  return { outstanding: scopeOf(grants, [INVOICE_READ_CAPABILITY]), paymentReports: scopeOf(grants, PAYMENT_QUEUE_CAPABILITIES) };
}

function scopeOf(grants: readonly FinanceGrant[], family: readonly FinanceGrant["capability"][]): FinanceReadScope {
  const branchIds = grants.filter(({ capability }) => family.includes(capability)).map(({ branchId }) => branchId);
  if (branchIds.length === 0) return "none";
  return branchIds.includes(null) ? "all" : `branches:${[...new Set(branchIds)].sort().join(",")}`;
}
