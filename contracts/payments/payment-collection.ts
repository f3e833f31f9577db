/*
 * Defines two related settings: the single mode in which a gym collects membership payments, and
 * the list of accounts that receive the money. Reads return a version with each record, and
 * updates send it back as expectedVersion, so a write can be matched to the state that its sender
 * saw. Account writes also carry a request key, while a mode change relies on its version alone.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, instant, integerFrom, nameText, nonNegativeInteger, positiveInteger, text, uuidText } from "@/contracts/fields/fields";
import { NAME_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { paymentCollectionModes, receivingAccountKinds } from "./payment-collection-modes";
import { taxSettingsChangeReasonSchema } from "./tax-setting-fields";

export const paymentCollectionModeSchema = v.picklist(paymentCollectionModes);

export const receivingAccountKindSchema = v.picklist(receivingAccountKinds);

/**
 * Used by create and update alike. The output bounds a label at 120 characters, so a
 * NAME_MAX_LENGTH above that would admit labels that the answer then refuses.
 */
export const receivingAccountLabelSchema = nameText(NAME_MAX_LENGTH);

/**
 * Version 0 and a null updatedAt are valid, which suits a mode that is in force without having
 * been saved. providerEvidenceRetained is a literal, so false would fail the schema.
 */
export const paymentCollectionOutput = v.object({
  mode: paymentCollectionModeSchema,
  /** False while the mode is in force by default. */
  chosen: v.boolean(),
  version: nonNegativeInteger,
  updatedAt: v.nullable(instant),
  canEdit: v.boolean(),
  providerEvidenceRetained: v.literal(true),
  razorpayAvailable: v.boolean(),
});

/**
 * Starts at 0 because the collection's version can be 0; a lower bound of 1 would block an update
 * from that state.
 */
export const paymentCollectionUpdateInput = v.strictObject({ expectedVersion: integerFrom(0, 2_000_000_000), mode: paymentCollectionModeSchema });

export const paymentCollectionWriteOutput = v.object({ collection: paymentCollectionOutput });

/**
 * The version is positive here, unlike the collection's, so an account update expects at least 1.
 */
export const receivingAccountOutput = v.object({
  id: uuidText,
  /** Null for all branches. */
  branchId: v.nullable(uuidText),
  kind: receivingAccountKindSchema,
  label: text(1, 120),
  active: v.boolean(),
  version: positiveInteger,
  createdAt: instant,
  createdBy: uuidText,
  updatedAt: instant,
  updatedBy: uuidText,
  editable: v.boolean(),
});

/**
 * Edit rights appear at two levels: canEdit for the whole list, and editable on each account.
 */
export const receivingAccountsOutput = v.object({
  accounts: v.array(receivingAccountOutput),
  canEdit: v.boolean(),
  manageScope: v.object({ gymWide: v.boolean(), branchIds: v.array(uuidText) }),
});

/**
 * branchId must be sent, so an account for all branches takes an explicit null and can't arise
 * from a forgotten field. In an update, leaving the field out has a different meaning from null.
 */
export const receivingAccountCreateInput = v.strictObject({
  branchId: v.nullable(uuidText),
  kind: receivingAccountKindSchema,
  label: receivingAccountLabelSchema,
  reason: v.optional(taxSettingsChangeReasonSchema),
  requestKey: clientRefSchema,
});

/** An absent field keeps its value; `branchId` null means all branches. */
export const receivingAccountUpdateInput = v.strictObject({
  id: uuidText,
  expectedVersion: integerFrom(1, 2_000_000_000),
  branchId: v.nullish(uuidText),
  kind: v.optional(receivingAccountKindSchema),
  label: v.optional(receivingAccountLabelSchema),
  active: v.optional(v.boolean()),
  reason: v.optional(taxSettingsChangeReasonSchema),
  requestKey: clientRefSchema,
});

/**
 * Create and update both answer with an array, even though each input describes one account.
 */
export const receivingAccountsWriteOutput = v.object({ accounts: v.array(receivingAccountOutput), replayed: v.boolean() });

export const paymentCollectionContract = {
  get: declare({ method: "GET", path: "/payment-collection", summary: "Read how the gym collects membership payments", output: paymentCollectionOutput }),
  update: declare({
    method: "POST",
    path: "/payment-collection",
    summary: "Change how the gym collects membership payments",
    input: paymentCollectionUpdateInput,
    output: paymentCollectionWriteOutput,
  }),
};

/**
 * The update carries the account's id in its body and not in the path. There is no delete route:
 * an account is retired by an update with active set to false.
 */
export const receivingAccountsContract = {
  list: declare({ method: "GET", path: "/receiving-accounts", summary: "List the gym receiving accounts", output: receivingAccountsOutput }),
  create: declare({
    method: "POST",
    path: "/receiving-accounts",
    summary: "Record a new gym receiving account",
    input: receivingAccountCreateInput,
    output: receivingAccountsWriteOutput,
  }),
  update: declare({
    method: "POST",
    path: "/receiving-accounts/update",
    summary: "Change or deactivate a gym receiving account",
    input: receivingAccountUpdateInput,
    output: receivingAccountsWriteOutput,
  }),
};
