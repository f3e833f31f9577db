/*
 * Builds the valibot schemas for a drawer session from opening to closing, and for the counts
 * taken during it. An opening creates the session, a count is started and then completed or
 * abandoned, and the answers carry the count, the session summary or both. Requests are strict and
 * refuse unknown keys. The movement and deposit schemas import from here, so this module must not
 * import them back: its constants are needed while theirs are being built.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, integer, lowerCasedUuid, nonNegativeInteger, text, uuidText } from "@/contracts/fields/fields";
import { amountMinorOrZero } from "@/contracts/payments/payment-fields";
import { cashNote, cashReference, optionalId } from "./cash-fields";
import { CASH_COUNT_PURPOSES, CASH_MOVEMENT_KINDS, CASH_SESSION_LIST_LIMIT } from "./cash-values";

export const cashMovementKindSchema = v.picklist(CASH_MOVEMENT_KINDS);

export const cashCountPurposeSchema = v.picklist(CASH_COUNT_PURPOSES);

export const cashDirectionSchema = v.picklist(["inflow", "outflow"]);

export const cashOpeningBasisSchema = v.picklist(["counted_opening", "baseline", "unknown_opening"]);

const nullableText = v.nullable(v.string());
const nullableAmount = v.nullable(nonNegativeInteger);
const nullableInstant = v.nullable(instant);

/**
 * One flat shape covers both kinds of opening, so amount, source and evidence are null-able. The
 * request keeps the kinds apart with a variant instead.
 */
export const cashSessionOpeningOutput = v.object({
  kind: v.picklist(["counted", "unspecified"]),
  amountMinor: nullableAmount,
  source: nullableText,
  evidenceReference: nullableText,
  by: uuidText,
  at: instant,
});

/** The amount is null where an opening that nobody counted leaves it unknown. */
export const cashSessionExpectedOutput = v.object({
  known: v.boolean(),
  amountMinor: v.nullable(integer),
  basis: cashOpeningBasisSchema,
  asOf: instant,
  excludesMemberCollections: v.boolean(),
});

/**
 * The amount is a plain integer, not a non-negative one, so a variance may lie on either side of
 * zero. Null stands for an unknown variance, whereas 0 is a known one.
 */
export const cashSessionVarianceOutput = v.object({ known: v.boolean(), amountMinor: v.nullable(integer) });

/** What the caller may do in this session; the owner everything. */
export const cashSessionPermissionsOutput = v.object({
  assignmentId: uuidText,
  manage: v.boolean(),
  recordExpense: v.boolean(),
  correctExpense: v.boolean(),
  verifyDeposit: v.boolean(),
});

/**
 * Null means that no such count was completed; a count of 0 is an object with amountMinor 0.
 */
const completedCount = v.nullable(v.object({ amountMinor: nonNegativeInteger, by: uuidText, at: instant }));

/**
 * The baseline and the closing share one shape and are null independently of each other. Read
 * countedAmountMinor against null, since an empty drawer gives 0. Totals are never null: a session
 * without movements has zeros there.
 */
export const cashSessionSummaryOutput = v.object({
  id: uuidText,
  branch: v.object({ id: uuidText, name: v.string() }),
  currency: currencySchema,
  state: v.picklist(["open", "closed"]),
  opening: cashSessionOpeningOutput,
  baseline: completedCount,
  closing: completedCount,
  /** While a count is in progress, cash movements are paused. */
  activeCount: v.nullable(v.object({ id: uuidText, purpose: cashCountPurposeSchema, by: uuidText, startedAt: instant })),
  expected: cashSessionExpectedOutput,
  countedAmountMinor: nullableAmount,
  variance: cashSessionVarianceOutput,
  totals: v.object({
    inflowMinor: nonNegativeInteger,
    outflowMinor: nonNegativeInteger,
    correctedMinor: nonNegativeInteger,
    movementCount: nonNegativeInteger,
  }),
  carriedForwardFromSessionId: v.nullable(uuidText),
  openedBy: uuidText,
  openedAt: instant,
  permissions: cashSessionPermissionsOutput,
});

/**
 * One shape serves all three states, so the fields for completing and abandoning are null-able and
 * the schema does not tie them to the state. A count in progress has no amount yet, which must not
 * be read as 0.
 */
export const cashCountOutput = v.object({
  id: uuidText,
  sessionId: uuidText,
  purpose: cashCountPurposeSchema,
  state: v.picklist(["counting", "completed", "abandoned"]),
  countedBy: uuidText,
  startedAt: instant,
  countedAmountMinor: nullableAmount,
  completedAt: nullableInstant,
  abandonedAt: nullableInstant,
  abandonReason: nullableText,
  evidenceReference: nullableText,
  resolvedBy: v.nullable(uuidText),
});

/**
 * The label must have between 1 and 320 characters, while the display name may be an empty string;
 * the label is therefore the one that can be relied on for showing.
 */
export const cashStaffAssignmentOutput = v.object({ assignmentId: uuidText, displayName: v.string(), label: text(1, 320), role: v.string() });

/**
 * The key may be missing, but null is refused. This differs from optionalNote in the movement
 * requests, which takes both.
 */
const optionalEvidence = v.optional(cashNote);

/**
 * Each kind of opening is strict. { kind: "counted", amountMinor: 0, source: "Safe" } passes,
 * because an empty drawer is a real count, but { kind: "unspecified", amountMinor: 5 } fails, so
 * an amount cannot slip in with an opening that nobody counted. A source of blanks is refused too.
 */
export const cashSessionOpenInput = v.strictObject({
  branchId: lowerCasedUuid,
  currency: currencySchema,
  opening: v.variant("kind", [
    v.strictObject({ kind: v.literal("counted"), amountMinor: amountMinorOrZero, source: cashReference, evidenceReference: optionalEvidence }),
    v.strictObject({ kind: v.literal("unspecified") }),
  ]),
  carriedForwardFromSessionId: optionalId,
  requestKey: clientRefSchema,
});

export const cashSessionIdInput = v.strictObject({ sessionId: lowerCasedUuid });

export const cashCountIdInput = v.strictObject({ countId: lowerCasedUuid });

export const cashMovementIdInput = v.strictObject({ movementId: lowerCasedUuid });

export const cashCountStartInput = v.strictObject({
  sessionId: lowerCasedUuid,
  purpose: cashCountPurposeSchema,
  evidenceReference: optionalEvidence,
  requestKey: clientRefSchema,
});

/**
 * It takes no request key, and one that is sent is refused: the count id already says which count
 * is being completed. The answer still has a replayed flag. A counted amount of 0 is valid.
 */
export const cashCountCompleteInput = v.strictObject({
  countId: lowerCasedUuid,
  countedAmountMinor: amountMinorOrZero,
  evidenceReference: optionalEvidence,
});

/**
 * The reason is required, and the request has no field for an amount.
 */
export const cashCountAbandonInput = v.strictObject({ countId: lowerCasedUuid, reason: cashNote });

/**
 * More than 100 sessions fail the parse, so the list has to be cut beforehand and truncated set.
 */
export const cashSessionListOutput = v.object({
  sessions: v.pipe(v.array(cashSessionSummaryOutput), v.maxLength(CASH_SESSION_LIST_LIMIT)),
  truncated: v.boolean(),
});

export const cashSessionOpenOutput = v.object({ session: cashSessionSummaryOutput, replayed: v.boolean() });

export const cashCountStartOutput = v.object({ count: cashCountOutput, replayed: v.boolean() });

/**
 * Completing returns the session beside the count, unlike starting and abandoning, so the caller
 * gets the summary without another request.
 */
export const cashCountCompleteOutput = v.object({ count: cashCountOutput, session: cashSessionSummaryOutput, replayed: v.boolean() });

export const cashCountAbandonOutput = v.object({ count: cashCountOutput, replayed: v.boolean() });

export const cashStaffOutput = v.object({ assignments: v.array(cashStaffAssignmentOutput) });
