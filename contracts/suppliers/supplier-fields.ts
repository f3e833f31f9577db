import * as v from "valibot";
import { currencySchema, instant, trimmedText, uuidText } from "@/contracts/fields/fields";
import { amountMinor, reportedSourceTime } from "@/contracts/payments/payment-fields";
import { SUPPLIER_FINANCE_CATEGORIES, SUPPLIER_FINANCE_EVIDENCE_KINDS, SUPPLIER_FINANCE_METHODS } from "./supplier-values";

/* Fields that the records of suppliers, payouts and claims share. Null stands for none: a nullable input field must be there. */

export const supplierFinanceCategorySchema = v.picklist(SUPPLIER_FINANCE_CATEGORIES);

export const supplierFinanceMethodSchema = v.picklist(SUPPLIER_FINANCE_METHODS);

export const supplierFinanceEvidenceKindSchema = v.picklist(SUPPLIER_FINANCE_EVIDENCE_KINDS);

export const longReason = trimmedText(1, 1000);

export const nullableNote = v.nullable(trimmedText(1, 500));

export const nullableEvidence = v.nullable(trimmedText(1, 160));

export const nullableText = v.nullable(v.string());

export const supplierName = v.object({ id: uuidText, name: v.string() });

/** Verified money, how it moved and what proves it. Each record that spreads these fields also checks `isMoneyProven`. */
export const verifiedMoneyFields = {
  currency: currencySchema,
  amountMinor,
  method: supplierFinanceMethodSchema,
  actualMoneyAt: v.nullable(reportedSourceTime),
  evidenceKind: v.nullable(supplierFinanceEvidenceKindSchema),
  evidenceReference: nullableEvidence,
  accountReference: v.nullable(trimmedText(1, 120)),
  externalReference: v.nullable(trimmedText(1, 128)),
  cashMovementId: v.nullable(uuidText),
};

type MoneyProof = {
  method: string;
  evidenceKind: string | null;
  evidenceReference: string | null;
  accountReference: string | null;
  externalReference: string | null;
  cashMovementId: string | null;
};

/** Cash is proven by one movement of a drawer and nothing else, every other method by all four pieces of evidence and no movement. */
export function isMoneyProven(money: MoneyProof): boolean {
  const evidence = [money.evidenceKind, money.evidenceReference, money.accountReference, money.externalReference];
  if (money.method === "cash") return money.cashMovementId !== null && evidence.every((piece) => piece === null);
  return money.cashMovementId === null && evidence.every((piece) => piece !== null);
}

/** What the answers tell of verified money. */
export const movedMoney = {
  amountMinor,
  currency: currencySchema,
  method: supplierFinanceMethodSchema,
  actualMoneyAt: v.nullable(instant),
  recordedAt: instant,
};

/** The movement of a cash session that a cash payment repeats. */
export const supplierCashLinkRequirementSchema = v.object({
  direction: v.picklist(["outflow", "inflow"]),
  cashMovementId: uuidText,
  amountMinor,
  currency: currencySchema,
});

/** What the caller may do in supplier finance; the owner everything. */
export const supplierFinancePermissionsOutput = v.object({
  canRecordBill: v.boolean(),
  canAdjustBill: v.boolean(),
  canDisputeBill: v.boolean(),
  canVerifyPayout: v.boolean(),
  canApplyCredit: v.boolean(),
  canVerifyReturn: v.boolean(),
  canWriteOff: v.boolean(),
  canRecordClaim: v.boolean(),
  canReimburse: v.boolean(),
  selfClaimAllBranches: v.boolean(),
  selfClaimBranchIds: v.pipe(v.array(uuidText), v.maxLength(1000)),
});
