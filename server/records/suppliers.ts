import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { SupplierFinanceCategory, SupplierFinanceEvidenceKind, SupplierFinanceMethod } from "@/contracts/suppliers/supplier-lists";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

export type Supplier = { id: string; name: string; createdAt: string };

export type SupplierBill = {
  id: string;
  supplierId: string;
  branchId: string;
  category: SupplierFinanceCategory;
  currency: CurrencyCode;
  /** How it was recorded; an awaited bill may have got its amount since. */
  knowledge: "billed" | "awaiting_bill";
  /** The amount in effect, after entries and adjustments; null while the bill is awaited. */
  effectiveAmountMinor: number | null;
  cancelled: boolean;
  reference: string | null;
  description: string | null;
  dueOn: string | null;
  recordedByAssignmentId: string;
  createdAt: string;
};

type SupplierBillAmountEntry = {
  id: string;
  billId: string;
  amountMinor: number;
  currency: CurrencyCode;
  evidenceReference: string | null;
  reason: string | null;
  enteredByAssignmentId: string;
  recordedAt: string;
};

type SupplierBillAdjustment = {
  id: string;
  billId: string;
  outcome: "reduction" | "cancellation";
  previousAmountMinor: number;
  revisedAmountMinor: number | null;
  reason: string;
  agreementReference: string;
  approvedByAssignmentId: string;
  recordedAt: string;
};

type SupplierBillDispute = {
  id: string;
  billId: string;
  disputedAmountMinor: number;
  currency: CurrencyCode;
  reason: string;
  evidenceReference: string | null;
  recordedByAssignmentId: string;
  recordedAt: string;
  /** How many adjustments the bill had when the dispute began. */
  adjustmentsBefore: number;
  resolution: {
    id: string;
    outcome: "supplier_agreement" | "evidence_unchanged";
    agreedAmountMinor: number | null;
    reason: string;
    evidenceReference: string | null;
    resolvedByAssignmentId: string;
    recordedAt: string;
  } | null;
};

/** How verified money moved: cash by one movement of a drawer, everything else by independent evidence. */
export type VerifiedMoney = {
  amountMinor: number;
  currency: CurrencyCode;
  method: SupplierFinanceMethod;
  actualMoneyAt: string | null;
  evidenceKind: SupplierFinanceEvidenceKind | null;
  evidenceReference: string | null;
  accountReference: string | null;
  externalReference: string | null;
  cashMovementId: string | null;
  recordedAt: string;
};

export type SupplierPayout = VerifiedMoney & {
  id: string;
  supplierId: string;
  /** Null for an advance. */
  billId: string | null;
  branchId: string;
  /** The part that settled the bill; the rest is credit with the supplier. */
  settledMinor: number;
  verifiedByAssignmentId: string;
};

type SupplierCreditApplication = {
  id: string;
  sourcePayoutId: string;
  billId: string;
  amountMinor: number;
  currency: CurrencyCode;
  appliedByAssignmentId: string;
  recordedAt: string;
};

type SupplierCreditReturn = VerifiedMoney & {
  id: string;
  sourcePayoutId: string;
  supplierId: string;
  branchId: string;
  verifiedByAssignmentId: string;
};

type SupplierWriteOff = {
  id: string;
  sourcePayoutId: string;
  amountMinor: number;
  reason: string;
  approvedByAssignmentId: string;
  recordedAt: string;
};

/** A business expense that somebody of the staff paid personally. */
export type ExpenseClaim = {
  id: string;
  branchId: string;
  claimantAssignmentId: string;
  category: SupplierFinanceCategory;
  currency: CurrencyCode;
  amountMinor: number;
  incurredOn: string;
  description: string | null;
  evidenceReference: string | null;
  recordedByAssignmentId: string;
  createdAt: string;
};

type ClaimReimbursement = VerifiedMoney & { id: string; claimId: string; branchId: string; paidByAssignmentId: string };

export const suppliers = recordKind<Supplier>("suppliers");
export const supplierBills = recordKind<SupplierBill>("supplierBills");
export const supplierBillAmounts = recordKind<SupplierBillAmountEntry>("supplierBillAmounts", { indexes: ["billId"] });
export const supplierBillAdjustments = recordKind<SupplierBillAdjustment>("supplierBillAdjustments", { indexes: ["billId"] });
export const supplierBillDisputes = recordKind<SupplierBillDispute>("supplierBillDisputes", { indexes: ["billId"] });
export const supplierPayouts = recordKind<SupplierPayout>("supplierPayouts", { indexes: ["billId"] });
export const supplierCreditApplications = recordKind<SupplierCreditApplication>("supplierCreditApplications", { indexes: ["billId", "sourcePayoutId"] });
export const supplierCreditReturns = recordKind<SupplierCreditReturn>("supplierCreditReturns", { indexes: ["sourcePayoutId"] });
export const supplierWriteOffs = recordKind<SupplierWriteOff>("supplierWriteOffs", { indexes: ["sourcePayoutId"] });
export const expenseClaims = recordKind<ExpenseClaim>("expenseClaims");
export const claimReimbursements = recordKind<ClaimReimbursement>("claimReimbursements", { indexes: ["claimId"] });

/** The drawer movements that already stand for a payout, a credit return or a reimbursement, each with that payment's amount. */
export function linkedCashMovements(records: Records): Map<string, number> {
  const payments = [...records.all(supplierPayouts), ...records.all(supplierCreditReturns), ...records.all(claimReimbursements)];
  return new Map(payments.flatMap(({ cashMovementId, amountMinor }) => (cashMovementId === null ? [] : [[cashMovementId, amountMinor] as const])));
}

/** The business instant at which verified money counts. */
export function moneyTime(money: VerifiedMoney): string {
  return money.actualMoneyAt ?? money.recordedAt;
}
