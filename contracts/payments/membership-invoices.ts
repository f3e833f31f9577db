/*
 * Declares how membership invoices are listed, issued, voided and replaced. Issue, void and
 * replace each carry a requestKey and answer with the invoice and a replayed flag, which tells a
 * repeated request from a first one. Replacing combines the other two: its input extends the void
 * input, and its output and refusals are those of issuing.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { currencySchema, instant, isoDateSchema, text, uuidText } from "@/contracts/fields/fields";
import { planKindSchema } from "@/contracts/members/membership-plans";
import { amountMinor, amountMinorOrZero, requestKeyWithoutNul, totalFromZero, trimmedTextWithoutNul } from "./payment-fields";

const NUL_MESSAGE = "NUL is not allowed";

/**
 * One schema serves issue, void and replace, so all three accept the same keys and report a NUL
 * with the same message.
 */
const requestKey = requestKeyWithoutNul(NUL_MESSAGE);

const invoiceReason = trimmedTextWithoutNul(1000, NUL_MESSAGE);

/**
 * The period to invoice is named by id, and no amount is accepted from the caller. The exception
 * reason is optional to the schema, but without it a period that has ended is among the listed
 * refusals.
 */
export const membershipInvoiceIssueInput = v.strictObject({
  membershipPeriodId: uuidText,
  requestKey,
  replacesInvoiceId: v.optional(uuidText),
  endedPeriodExceptionReason: v.optional(invoiceReason),
});

export const membershipInvoiceVoidInput = v.strictObject({ invoiceId: uuidText, reason: invoiceReason, requestKey });

/**
 * invoiceId is the invoice to be voided, and reason explains the voiding. The membership period
 * cannot be sent, because the strict object refuses that key.
 */
export const membershipInvoiceReplaceInput = v.strictObject({
  ...membershipInvoiceVoidInput.entries,
  endedPeriodExceptionReason: v.optional(invoiceReason),
});

/**
 * An invoice carries the names, period and amount it shows. The void fields and both replacement
 * links are nullable, so an active invoice that replaces nothing has null in all of them. The two
 * links point in opposite directions: replacesInvoiceId to the earlier invoice,
 * replacementInvoiceId to the later one.
 */
export const membershipInvoiceOutput = v.object({
  id: uuidText,
  invoiceReference: text(1, 80),
  /** The gym's own number, not that of a tax document. */
  referenceKind: v.literal("internal_non_statutory"),
  membershipPeriodId: uuidText,
  memberId: uuidText,
  memberNumber: text(1, 32),
  memberName: text(1, 120),
  branchId: uuidText,
  branchName: text(1, 120),
  planKind: planKindSchema,
  periodStartDate: isoDateSchema,
  periodLastValidDate: isoDateSchema,
  amountMinor,
  currency: currencySchema,
  issuedAt: instant,
  status: v.picklist(["active", "voided"]),
  voidedAt: v.nullable(instant),
  voidedByAssignmentId: v.nullable(uuidText),
  voidReason: v.nullable(text(1, 1000)),
  replacesInvoiceId: v.nullable(uuidText),
  replacementInvoiceId: v.nullable(uuidText),
});

export const membershipInvoiceIssueOutput = v.object({ invoice: membershipInvoiceOutput, replayed: v.boolean() });

export const membershipInvoiceVoidOutput = v.object({ invoice: membershipInvoiceOutput, replayed: v.boolean() });

/**
 * Adds the balance to the full invoice. The schema checks each amount by itself and does not
 * compare their sum with amountMinor, so whoever builds the row must keep them consistent.
 */
export const membershipInvoiceListRowOutput = v.object({
  ...membershipInvoiceOutput.entries,
  confirmedAmountMinor: amountMinorOrZero,
  outstandingAmountMinor: amountMinorOrZero,
  canVoid: v.boolean(),
});

/**
 * Totals are kept per currency because minor units of different currencies cannot be added
 * together.
 */
export const membershipInvoiceListOutput = v.object({
  invoices: v.array(membershipInvoiceListRowOutput),
  outstandingByCurrency: v.array(
    v.object({
      currency: currencySchema,
      issuedAmountMinor: totalFromZero,
      confirmedAmountMinor: totalFromZero,
      outstandingAmountMinor: totalFromZero,
      invoiceCount: totalFromZero,
    }),
  ),
});

/**
 * Shared by issue and replace, since both create an invoice. The const assertion keeps each
 * message as a literal type, so an edit to the wording also changes the types derived from it.
 */
const ISSUE_REFUSALS = [
  "archived members cannot receive new invoices",
  "ended membership periods require an authorized exception reason",
  "member must have a home branch before invoicing",
  "membership plan is not currently offered",
  "membership plan must have a positive price to invoice",
] as const;

export const membershipInvoicesContract = {
  list: declare({
    method: "GET",
    path: "/membership-invoices",
    summary: "Read issued membership invoices and recorded balances",
    output: membershipInvoiceListOutput,
  }),
  issue: declare({
    method: "POST",
    path: "/membership-invoices",
    successStatus: 201,
    summary: "Issue an invoice for an existing membership period",
    input: membershipInvoiceIssueInput,
    output: membershipInvoiceIssueOutput,
    refuses: ISSUE_REFUSALS,
  }),
  replace: declare({
    method: "POST",
    path: "/membership-invoices/replace",
    successStatus: 201,
    summary: "Atomically void and reissue an invoice (owner only)",
    input: membershipInvoiceReplaceInput,
    output: membershipInvoiceIssueOutput,
    refuses: ISSUE_REFUSALS,
  }),
  void: declare({
    method: "POST",
    path: "/membership-invoices/void",
    summary: "Void an issued membership invoice with no attached financial activity",
    input: membershipInvoiceVoidInput,
    output: membershipInvoiceVoidOutput,
  }),
};
