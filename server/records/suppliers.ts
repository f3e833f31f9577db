import type { InferOutput } from "valibot";
import type { expenseClaimRowOutput } from "@/contracts/suppliers/expense-claims";
import type { supplierBillHistoryOutput, supplierBillRowOutput, supplierOutput } from "@/contracts/suppliers/supplier-bills";
import type { supplierPayoutInput, supplierWriteOffOutput } from "@/contracts/suppliers/supplier-payouts";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";
import { totalOf } from "@/server/store/sums";

export type Supplier = InferOutput<typeof supplierOutput>;

type BillFacts = "id" | "branchId" | "category" | "currency" | "effectiveAmountMinor" | "reference" | "description" | "dueOn" | "createdAt";

export type SupplierBill = Pick<InferOutput<typeof supplierBillRowOutput>, BillFacts> & {
  supplierId: string;
  /** How it was recorded; an awaited bill may have got its amount since. */
  knowledge: "billed" | "awaiting_bill";
  cancelled: boolean;
  recordedByAssignmentId: string;
};

type OfBill = { billId: string };
type BillHistory = InferOutput<typeof supplierBillHistoryOutput>;
type ToldDispute = BillHistory["disputes"][number];

type SupplierBillAmountEntry = OfBill & BillHistory["amountEntries"][number];

type SupplierBillAdjustment = OfBill & BillHistory["adjustments"][number];

type SupplierBillDispute = OfBill &
  Omit<ToldDispute, "resolution"> & {
    /** How often the bill's amount had been changed when the dispute began. */
    changesBefore: number;
    resolution: (NonNullable<ToldDispute["resolution"]> & { evidenceReference: string | null }) | null;
  };

/** How verified money moved: cash by one movement of a drawer, everything else by independent evidence. */
export type VerifiedMoney = Omit<InferOutput<typeof supplierPayoutInput>, "supplierId" | "billId" | "branchId" | "requestKey"> & { recordedAt: string };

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

type SupplierCreditApplication = OfBill &
  BillHistory["creditApplications"][number] & {
    /** The part that still settles the bill; the rest is credit again. */
    settledMinor: number;
  };

type SupplierCreditReturn = VerifiedMoney & {
  id: string;
  sourcePayoutId: string;
  supplierId: string;
  branchId: string;
  verifiedByAssignmentId: string;
};

type SupplierWriteOff = Omit<InferOutput<typeof supplierWriteOffOutput>, "writeOffId" | "remainingCreditMinor" | "replayed"> & { id: string };

/** A business expense that somebody of the staff paid personally. */
export type ExpenseClaim = Omit<InferOutput<typeof expenseClaimRowOutput>, "reimbursedAmountMinor" | "outstandingAmountMinor" | "status">;

type ClaimReimbursement = VerifiedMoney & { id: string; claimId: string; branchId: string; paidByAssignmentId: string };

export const suppliers = recordKind<Supplier>("suppliers");
export const supplierBills = recordKind<SupplierBill>("supplierBills");
export const supplierBillAmounts = recordKind<SupplierBillAmountEntry>("supplierBillAmounts", { indexes: ["billId"] });
export const supplierBillAdjustments = recordKind<SupplierBillAdjustment>("supplierBillAdjustments", { indexes: ["billId"] });
export const supplierBillDisputes = recordKind<SupplierBillDispute>("supplierBillDisputes", { indexes: ["billId"] });
export const supplierPayouts = recordKind<SupplierPayout>("supplierPayouts", { indexes: ["billId", "cashMovementId"] });
export const supplierCreditApplications = recordKind<SupplierCreditApplication>("supplierCreditApplications", { indexes: ["billId", "sourcePayoutId"] });
export const supplierCreditReturns = recordKind<SupplierCreditReturn>("supplierCreditReturns", { indexes: ["sourcePayoutId", "cashMovementId"] });
export const supplierWriteOffs = recordKind<SupplierWriteOff>("supplierWriteOffs", { indexes: ["sourcePayoutId"] });
export const expenseClaims = recordKind<ExpenseClaim>("expenseClaims");
export const claimReimbursements = recordKind<ClaimReimbursement>("claimReimbursements", { indexes: ["claimId", "cashMovementId"] });

/** How much of a drawer movement stands for payouts, credit returns and reimbursements. */
export function linkedAmount(records: Records, cashMovementId: string): number {
  const linked = { cashMovementId };
  return totalOf([...records.where(supplierPayouts, linked), ...records.where(supplierCreditReturns, linked), ...records.where(claimReimbursements, linked)]);
}

/** The business instant at which verified money counts. */
export function moneyTime(money: VerifiedMoney): string {
  return money.actualMoneyAt ?? money.recordedAt;
}
