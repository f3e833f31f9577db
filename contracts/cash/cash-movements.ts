/*
 * Builds the valibot schemas for single movements of cash, for changes made between sessions and
 * for handing a drawer from one person to another. Requests are strict and refuse unknown keys,
 * while answers drop them. The kinds and directions come from cash-sessions, and cash-deposits in
 * turn builds on the answers here; an import in the opposite direction would form a cycle in which
 * a constant could be read before it is set.
 */
import * as v from "valibot";
import { clientRefSchema, currencySchema, instant, lowerCasedUuid, nonNegativeInteger, positiveInteger, uuidText } from "@/contracts/fields/fields";
import { amountMinor, amountMinorOrZero } from "@/contracts/payments/payment-fields";
import { cashNote, cashReference, optionalId, optionalNote } from "./cash-fields";
import { cashDirectionSchema, cashMovementKindSchema } from "./cash-sessions";
import { CASH_CHANGE_DIRECTIONS } from "./cash-values";

const nullableText = v.nullable(v.string());
const nullableAmount = v.nullable(nonNegativeInteger);

/**
 * The recorded amount is at least 1 and stands beside what corrections and returns take from it,
 * so the effective amount may reach 0. A movement of 500 that is corrected reads amountMinor 500,
 * correctedAmountMinor 500 and effectiveAmountMinor 0. Direction and kind are checked separately,
 * so the producer has to keep them in agreement with CASH_MOVEMENT_DIRECTIONS.
 */
export const cashMovementOutput = v.object({
  id: uuidText,
  sessionId: uuidText,
  branchId: uuidText,
  currency: currencySchema,
  direction: cashDirectionSchema,
  kind: cashMovementKindSchema,
  amountMinor: positiveInteger,
  /** What still counts after a correction. */
  effectiveAmountMinor: nonNegativeInteger,
  description: v.string(),
  counterparty: nullableText,
  handlerAssignmentId: uuidText,
  recordedBy: uuidText,
  recordedAt: instant,
  evidenceReference: nullableText,
  returnsMovementId: v.nullable(uuidText),
  correctedAmountMinor: nonNegativeInteger,
  returnedAmountMinor: nonNegativeInteger,
  /** What is left of it for payments to or from suppliers and colleagues. */
  unlinkedAmountMinor: v.optional(nonNegativeInteger),
});

/**
 * These are "addition" and "removal", not the "inflow" and "outflow" of a movement; neither pair
 * is accepted in place of the other.
 */
const changeDirection = v.picklist(CASH_CHANGE_DIRECTIONS);

/** Cash put into or taken out of a drawer while no session was open. */
export const cashBetweenSessionChangeOutput = v.object({
  id: uuidText,
  branchId: uuidText,
  currency: currencySchema,
  direction: changeDirection,
  amountMinor: positiveInteger,
  sourceOrDestination: v.string(),
  purpose: v.string(),
  handlerAssignmentId: uuidText,
  recordedBy: uuidText,
  recordedAt: instant,
  evidenceReference: nullableText,
  priorSessionId: uuidText,
});

/**
 * A null amount means that the event names none, while 0 is a count of an empty drawer, so test
 * for null and not for falsiness. Approving and cancelling send a reason but no amount.
 */
const handoverEvent = v.object({
  side: v.picklist(["outgoing", "incoming", "approval", "cancellation"]),
  assignmentId: uuidText,
  countedAmountMinor: nullableAmount,
  reason: nullableText,
  evidenceReference: nullableText,
  recordedAt: instant,
});

export const cashHandoverPermissionsOutput = v.object({
  acknowledgeOutgoing: v.boolean(),
  acknowledgeIncoming: v.boolean(),
  approve: v.boolean(),
  resolve: v.boolean(),
  cancel: v.boolean(),
});

/**
 * The outgoing side is null when that person was absent at the start. Disagreement is a flag of
 * its own beside the status, and the agreed amount may be null, which differs from an agreed 0.
 */
export const cashHandoverOutput = v.object({
  id: uuidText,
  sessionId: uuidText,
  /** The one physical count that both sides acknowledge. */
  countId: uuidText,
  outgoingAssignmentId: v.nullable(uuidText),
  incomingAssignmentId: uuidText,
  recordedBy: uuidText,
  createdAt: instant,
  status: v.picklist(["incomplete", "complete", "exceptional", "cancelled"]),
  disagreement: v.boolean(),
  agreedAmountMinor: nullableAmount,
  events: v.array(handoverEvent),
  permissions: cashHandoverPermissionsOutput,
});

/**
 * The direction is not accepted from the caller, because the kind settles it: "expense_return" is
 * an inflow, "deposit_removal" an outflow. An amount of 0 is refused. The schema lets any kind
 * carry returnsMovementId or omit it, so matching a return to what it gives back needs a check
 * against the stored movement.
 */
export const cashMovementRecordInput = v.strictObject({
  sessionId: lowerCasedUuid,
  kind: cashMovementKindSchema,
  amountMinor,
  description: cashNote,
  counterparty: v.nullish(cashReference),
  handlerAssignmentId: optionalId,
  evidenceReference: optionalNote,
  returnsMovementId: optionalId,
  requestKey: clientRefSchema,
});

/** It names no amount: the whole movement goes out of effect. */
export const cashMovementCorrectInput = v.strictObject({
  movementId: lowerCasedUuid,
  reason: cashNote,
  evidenceReference: optionalNote,
  requestKey: clientRefSchema,
});

/**
 * The prior session is required, unlike the handler and the evidence, which may be missing or
 * null.
 */
export const cashBetweenSessionChangeInput = v.strictObject({
  branchId: lowerCasedUuid,
  currency: currencySchema,
  direction: changeDirection,
  amountMinor,
  sourceOrDestination: cashReference,
  purpose: cashNote,
  handlerAssignmentId: optionalId,
  evidenceReference: optionalNote,
  priorSessionId: lowerCasedUuid,
  requestKey: clientRefSchema,
});

export const cashHandoverStartInput = v.strictObject({
  sessionId: lowerCasedUuid,
  /** Null says that the outgoing person is absent; the field itself must be there. */
  outgoingAssignmentId: v.nullable(lowerCasedUuid),
  incomingAssignmentId: lowerCasedUuid,
  requestKey: clientRefSchema,
});

/**
 * Only the two people can acknowledge, so "approval" and "cancellation" are refused as sides here,
 * although they occur among the events. A count of 0 is valid.
 */
export const cashHandoverAcknowledgeInput = v.strictObject({
  handoverId: lowerCasedUuid,
  side: v.picklist(["outgoing", "incoming"]),
  countedAmountMinor: amountMinorOrZero,
  evidenceReference: optionalNote,
  requestKey: clientRefSchema,
});

/**
 * Approving needs a reason with text left after trimming; blanks alone do not pass.
 */
export const cashHandoverApproveInput = v.strictObject({ handoverId: lowerCasedUuid, reason: cashNote, requestKey: clientRefSchema });

export const cashHandoverCancelInput = v.strictObject({ handoverId: lowerCasedUuid, reason: cashNote, requestKey: clientRefSchema });

export const cashHandoverIdInput = v.strictObject({ handoverId: lowerCasedUuid });

export const cashMovementRecordOutput = v.object({ movement: cashMovementOutput, replayed: v.boolean() });

export const cashMovementCorrectOutput = v.object({ movement: cashMovementOutput, replayed: v.boolean() });

/**
 * The name without "Envelope" already belongs to the bare change that is wrapped here.
 */
export const cashBetweenSessionChangeOutputEnvelope = v.object({ change: cashBetweenSessionChangeOutput, replayed: v.boolean() });

export const cashHandoverEnvelopeOutput = v.object({ handover: cashHandoverOutput, replayed: v.boolean() });
