/*
 * Defines the draft of a new supplier bill and turns it into the payload for the create endpoint.
 * prepareBill checks the fields in the order of the form, returns the first problem it meets, and
 * otherwise gives the payload with rows that sum it up in readable names.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import { DATE_PATTERN } from "@/contracts/fields/typed-texts";
import type { SupplierFinanceCategory } from "@/contracts/suppliers/supplier-values";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { Body, Supplier, SupplierApi } from "@/features/finance/suppliers/supplier-records";
import { formatMinorCurrency } from "@/ui/text/money-format";

export type SupplierBillPayload = Body<SupplierApi["bills"]["create"]>;

export type BillDraft = {
  supplierId: string;
  branchId: string;
  category: SupplierFinanceCategory;
  /** False for what is owed before its bill has come. */
  known: boolean;
  /**
   * Typed text, not minor units. It is ignored while known is false.
   */
  amount: string;
  reference: string;
  dueOn: string;
};

/**
 * Supplier and branch start as empty strings, which prepareBill treats as not chosen.
 */
export const NEW_BILL: BillDraft = { supplierId: "", branchId: "", category: "other", known: true, amount: "", reference: "", dueOn: "" };

type BillFacts = {
  suppliers: readonly Pick<Supplier, "id" | "name">[];
  /** Null while they are not read. */
  branches: readonly { id: string; name: string }[] | null;
  /**
   * A plain string here; prepareBill asserts it to be a CurrencyCode without checking it at run
   * time.
   */
  currency: string;
};

/** The server says whether a due date is a real day. */
export function prepareBill(draft: BillDraft, { suppliers, branches, currency }: BillFacts): PreparedWrite<SupplierBillPayload> {
  const { supplierId, branchId, category, known } = draft;
  if (!supplierId) return { problem: "Choose the supplier for this bill." };
  if (!branchId) return { problem: "Choose the branch for this bill." };
  // Null has two meanings, told apart by known: an awaited bill rightly has no amount, while a
  // known one with null failed to parse and is refused on the next line.
  const amountMinor = known ? parseRupeesToMinor(draft.amount, currency) : null;
  if (known && amountMinor === null) return { problem: "Enter the billed amount in rupees." };
  const reference = draft.reference.trim() || null;
  if (reference && reference.length > 120) return { problem: "Keep the reference to 120 characters." };
  // A blank date is sent as null. Anything else must match the pattern, which is tested on the
  // trimmed text.
  const dueOn = draft.dueOn.trim() || null;
  if (dueOn && !DATE_PATTERN.test(dueOn)) return { problem: "Enter the due date as YYYY-MM-DD, or leave it blank." };
  // The rows fall back to the raw id when a name is not found, for instance while the branches are
  // still null, so a missing name does not block the bill.
  return {
    payload: {
      supplierId,
      branchId,
      category,
      currency: currency as CurrencyCode,
      knowledge: known ? "billed" : "awaiting_bill",
      amountMinor,
      reference,
      description: null,
      dueOn,
    },
    rows: [
      { label: "Supplier", value: suppliers.find(({ id }) => id === supplierId)?.name ?? supplierId },
      { label: "Branch", value: branches?.find(({ id }) => id === branchId)?.name ?? branchId },
      { label: "Category", value: category },
      { label: "Amount", value: amountMinor === null ? "Awaiting bill" : formatMinorCurrency(amountMinor, currency) },
    ],
  };
}
