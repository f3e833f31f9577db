/*
 * Defines the period and filters asked of the supplier finance summary, and the totals that it
 * answers with. An omitted or null filter is accepted on the way in, but the answer's `scope` must
 * state both filters, with null for none. The figures are plain numbers to the schema, which does
 * not check that they add up.
 */
import * as v from "valibot";
import { LARGEST_AMOUNT_MINOR } from "@/contracts/fields/currency-digits";
import { currencySchema, instant, integerFrom, isoDateSchema, nonNegativeInteger, uuidText } from "@/contracts/fields/fields";
import { supplierFinanceCategorySchema, supplierFinancePermissionsOutput } from "./supplier-fields";

/** The one input of supplier finance that drops fields it does not know, and whose nullable fields may be left out. */
export const supplierFinanceSummaryInput = v.object({
  from: isoDateSchema,
  to: isoDateSchema,
  branchId: v.nullish(uuidText),
  currency: v.nullish(currencySchema),
});

/**
 * `netSpendMinor` needs a signed range: spending 1000 and getting 1500 back gives -500, which
 * `nonNegativeInteger` would refuse. The other amounts cannot go below 0.
 */
export const supplierFinanceSummaryOutput = v.object({
  generatedAt: instant,
  businessDate: isoDateSchema,
  scope: v.object({ from: isoDateSchema, to: isoDateSchema, branchId: v.nullable(uuidText), currency: v.nullable(currencySchema) }),
  spend: v.object({
    totalMinor: nonNegativeInteger,
    supplierPayoutMinor: nonNegativeInteger,
    reimbursementMinor: nonNegativeInteger,
    byCategory: v.array(v.object({ category: supplierFinanceCategorySchema, amountMinor: nonNegativeInteger })),
    byCurrency: v.array(v.object({ currency: currencySchema, amountMinor: nonNegativeInteger })),
  }),
  returnsMinor: nonNegativeInteger,
  /** Negative when suppliers returned more than was spent. */
  netSpendMinor: integerFrom(-LARGEST_AMOUNT_MINOR, LARGEST_AMOUNT_MINOR),
  obligations: v.object({
    awaitingBillCount: nonNegativeInteger,
    billedOutstandingMinor: nonNegativeInteger,
    disputedOpenMinor: nonNegativeInteger,
    reminderEligibleMinor: nonNegativeInteger,
  }),
  credit: v.object({ remainingMinor: nonNegativeInteger, appliedMinor: nonNegativeInteger, writtenOffMinor: nonNegativeInteger }),
  claims: v.object({ outstandingMinor: nonNegativeInteger, reimbursedMinor: nonNegativeInteger }),
  permissions: supplierFinancePermissionsOutput,
});
