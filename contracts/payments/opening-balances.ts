/*
 * Defines how balances from earlier books are recorded, corrected and listed. A create input ties
 * a kind to a member or a supplier, and later changes arrive as corrections that either replace
 * the amount or void the balance. The item output keeps the first amount, the effective amount and
 * the list of corrections side by side, and the contract at the end binds these schemas to their
 * routes.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  instant,
  integerFrom,
  isoDateSchema,
  lowerCasedUuid,
  nameText,
  nonNegativeInteger,
  positiveInteger,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { OPENING_BALANCE_KINDS, OPENING_BALANCE_PROVENANCE } from "./opening-balance-kinds";
import { amountMinor, currencyLetters } from "./payment-fields";

export const openingBalanceKindSchema = v.picklist(OPENING_BALANCE_KINDS);

/** A balance from earlier books may stand in a currency that no gym can choose today. */
export const openingBalanceCurrencySchema = currencyLetters;

/**
 * The check relies on how the kinds are spelled: "member_due" starts with "member_" and so fits a
 * member, while "supplier_due" with a member is refused and reported on party. A new kind must
 * therefore begin with its party type and an underscore. A supplier is given by name alone and has
 * no id.
 */
export const openingBalanceCreateInput = v.pipe(
  v.strictObject({
    kind: openingBalanceKindSchema,
    branchId: lowerCasedUuid,
    party: v.variant("type", [
      v.strictObject({ type: v.literal("member"), memberId: lowerCasedUuid }),
      v.strictObject({ type: v.literal("supplier"), name: nameText(120) }),
    ]),
    amountMinor,
    currency: openingBalanceCurrencySchema,
    cutoverDate: isoDateSchema,
    reference: trimmedText(1, 500),
    requestKey: clientRefSchema,
  }),
  v.forward(
    v.check(({ kind, party }) => kind.startsWith(`${party.type}_`), "Kind must match the party type."),
    ["party"],
  ),
);

/**
 * Version 0 is accepted although a correction's own version is positive, which leaves room for a
 * balance that has no correction yet.
 */
const correctedBalance = { openingBalanceId: lowerCasedUuid, expectedVersion: integerFrom(0, Number.MAX_SAFE_INTEGER) };

/**
 * The lower bound of 0 lets a blank evidence reference through as an empty string, which the
 * transform below then removes.
 */
const correctionGrounds = {
  reason: trimmedText(1, 500),
  evidenceReference: v.optional(trimmedText(0, 500)),
  requestKey: clientRefSchema,
};

/**
 * "replace" needs an amount of at least 1, and "void" refuses the amount key altogether, so a
 * balance can't be replaced by zero. The transform leaves out an evidence reference that is absent
 * or empty: "   " is trimmed to "" and the key disappears, so later code meets either real text or
 * no key.
 */
export const openingBalanceCorrectionInput = v.pipe(
  v.variant("action", [
    v.strictObject({ ...correctedBalance, action: v.literal("replace"), amountMinor, ...correctionGrounds }),
    v.strictObject({ ...correctedBalance, action: v.literal("void"), ...correctionGrounds }),
  ]),
  v.transform(({ evidenceReference, ...correction }) => (evidenceReference ? { ...correction, evidenceReference } : correction)),
);

/**
 * The corrected amount may be null, as a void has no new amount to give, but the key must be
 * present.
 */
export const openingBalanceCorrectionOutput = v.object({
  version: positiveInteger,
  action: v.picklist(["replace", "void"]),
  previousAmountMinor: positiveInteger,
  correctedAmountMinor: v.nullable(positiveInteger),
  reason: v.string(),
  evidenceReference: v.nullable(v.string()),
  createdBy: uuidText,
  createdAt: instant,
});

/**
 * For 5000 replaced by 3000, amountMinor stays 5000 and effectiveAmountMinor is 3000. Only the
 * effective amount may be 0. A supplier carries null for id and memberNumber, so both kinds of
 * party have the same keys.
 */
export const openingBalanceItemOutput = v.object({
  id: uuidText,
  kind: openingBalanceKindSchema,
  branch: v.object({ id: uuidText, name: v.string() }),
  party: v.variant("type", [
    v.object({ type: v.literal("member"), id: uuidText, name: v.string(), memberNumber: v.string() }),
    v.object({ type: v.literal("supplier"), id: v.null(), name: v.string(), memberNumber: v.null() }),
  ]),
  /** As first recorded; the effective amount follows the corrections. */
  amountMinor: positiveInteger,
  effectiveAmountMinor: nonNegativeInteger,
  status: v.picklist(["active", "voided"]),
  corrections: v.array(openingBalanceCorrectionOutput),
  currency: openingBalanceCurrencySchema,
  cutoverDate: isoDateSchema,
  reference: v.string(),
  createdAt: instant,
  createdBy: uuidText,
  provenance: v.literal(OPENING_BALANCE_PROVENANCE),
});

/**
 * Totals are kept apart by currency as well as kind, since amounts in different currencies can't
 * be added. Amount and count must be positive, so a group with nothing in it has to be left out
 * and not sent as zero.
 */
export const openingBalanceListOutput = v.object({
  items: v.array(openingBalanceItemOutput),
  businessDate: isoDateSchema,
  totals: v.array(v.object({ kind: openingBalanceKindSchema, currency: openingBalanceCurrencySchema, amountMinor: positiveInteger, count: positiveInteger })),
});

export const openingBalanceCreateOutput = v.object({ item: openingBalanceItemOutput, replayed: v.boolean() });

export const openingBalanceCorrectOutput = v.object({ correction: openingBalanceCorrectionOutput, replayed: v.boolean() });

/**
 * The placeholder in the correction path has the same name as a key that the strict input
 * requires, so a rename concerns both.
 */
export const openingBalancesContract = {
  list: declare({ method: "GET", path: "/opening-balances", summary: "Read historical opening balances", output: openingBalanceListOutput }),
  create: declare({
    method: "POST",
    path: "/opening-balances",
    successStatus: 201,
    summary: "Record a historical opening balance",
    input: openingBalanceCreateInput,
    output: openingBalanceCreateOutput,
  }),
  correct: declare({
    method: "POST",
    path: "/opening-balances/{openingBalanceId}/corrections",
    summary: "Append a linked correction to a historical opening balance",
    input: openingBalanceCorrectionInput,
    output: openingBalanceCorrectOutput,
  }),
};
