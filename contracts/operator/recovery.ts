/*
 * Defines the recovery of an account whose sign-in methods were lost, split into an operator
 * contract and a public contract for the claimant. The operator opens a case, records findings,
 * approves or declines, and delivers a reference; the claimant then completes with that reference
 * and a code. Routes let inputs through unchecked, so the strict input schemas take effect only
 * where the operator's side applies them. When a claim is opened, an email reply destination is
 * lowercased before it is checked, and for sms or whatsapp the destination must be a phone number.
 */
import * as v from "valibot";
import { acceptedOutput } from "@/contracts/account/phone-sign-in";
import { declare } from "@/contracts/fields/declare";
import {
  clientRefSchema,
  codeSchema,
  emailSchema,
  instant,
  integerFrom,
  nonNegativeInteger,
  phoneSchema,
  positiveInteger,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";
import { maskedMethod } from "./platform-accounts";

/**
 * The findings input can name only the first two of these; the other three are reached through
 * inputs and outputs of their own.
 */
export const recoveryStateSchema = v.picklist(["needsEvidence", "conflictingClaim", "approvedForCompletion", "declined", "completed"]);

/**
 * The loose object keeps keys other than caseId, so the rest of a request's fields survive parsing
 * and can still be checked later. A strict object would refuse them, and a plain one would drop
 * them.
 */
export const recoveryCaseIdInput = v.looseObject({ caseId: uuidText });

/** What the case routes take: the operator's side checks the case itself, so every input passes as it was sent. */
const uncheckedCaseInput = v.union([recoveryCaseIdInput, v.any()]);

const longText = trimmedText(1, 2000);

const references = v.pipe(v.array(trimmedText(1, 256)), v.maxLength(20));

/**
 * Used as a shorthand key in the findings, approve, decline and deliver inputs, so the name of
 * this constant is also the name of the field callers send.
 */
const expectedVersion = integerFrom(1, 2_000_000_000);

// Inputs that the operator's side applies itself; no route refuses by them.

export const recoveryOpenInput = v.pipe(
  v.strictObject({
    clientRef: clientRefSchema,
    accountRef: uuidText,
    replyChannel: v.picklist(["email", "sms", "whatsapp"]),
    replyDestination: trimmedText(1, 254),
    summary: longText,
    provenanceRefs: v.optional(references),
  }),
  v.transform((claim) => (claim.replyChannel === "email" ? { ...claim, replyDestination: claim.replyDestination.toLowerCase() } : claim)),
  v.forward(
    v.check(({ replyChannel, replyDestination }) => v.is(replyChannel === "email" ? emailSchema : phoneSchema, replyDestination), "Invalid destination"),
    ["replyDestination"],
  ),
);

/**
 * The outcome is limited to the two undecided states, so findings alone can neither approve nor
 * decline a case.
 */
export const recoveryFindingsInput = v.strictObject({
  caseId: uuidText,
  expectedVersion,
  findings: trimmedText(1, 4000),
  evidenceRefs: v.optional(references),
  outcome: v.picklist(["needsEvidence", "conflictingClaim"]),
});

/**
 * Only an email address can become the new sign-in target, even where the claimant's reply channel
 * is sms or whatsapp.
 */
export const recoveryTargetInput = v.strictObject({ kind: v.literal("email"), destination: emailSchema });

/**
 * evidenceVersion is separate from expectedVersion: it names the numbered findings the approval
 * rests on, as listed by the case read, while expectedVersion concerns the case itself. At least
 * one lost method must be named.
 */
export const recoveryApproveInput = v.strictObject({
  caseId: uuidText,
  expectedVersion,
  evidenceVersion: positiveInteger,
  lostMethodIds: v.pipe(v.array(uuidText), v.minLength(1), v.maxLength(20)),
  target: recoveryTargetInput,
  reason: longText,
});

/**
 * Two texts are required, so the recorded reason and the message meant for the claimant stay
 * apart.
 */
export const recoveryDeclineInput = v.strictObject({ caseId: uuidText, expectedVersion, reason: longText, claimantMessage: longText });

export const recoveryDeliverInput = v.strictObject({ caseId: uuidText, expectedVersion });

/**
 * Exactly 43 letters, digits, underscores or hyphens. Nothing is trimmed, so a pasted reference
 * with a space or line break at either end is refused.
 */
export const recoveryReferenceInput = v.strictObject({ completionReference: v.pipe(v.string(), v.regex(/^[A-Za-z0-9_-]{43}$/)) });

/**
 * Spreading entries copies the fields but not the strictness, so strictObject is applied again
 * here.
 */
export const recoveryCompleteInput = v.strictObject({ ...recoveryReferenceInput.entries, code: codeSchema });

const maskedTarget = v.object({ kind: v.literal("email"), maskedDestination: v.string() });

const caseState = { caseId: uuidText, state: recoveryStateSchema, version: positiveInteger };

export const recoveryListOutput = v.strictObject({
  cases: v.pipe(v.array(v.strictObject({ id: uuidText, state: recoveryStateSchema, openedAt: instant, updatedAt: instant })), v.maxLength(50)),
  hasMore: v.boolean(),
});

export const recoveryStateOutput = v.object(caseState);

export const recoveryApproveOutput = v.object({ ...caseState, expiresAt: instant, target: maskedTarget });

/**
 * deliveryStatus is either absent or this one value, so a missing status has to be read as not
 * reported. The reference itself is not among the fields.
 */
export const recoveryDeliverOutput = v.object({
  caseId: uuidText,
  noticeIntentId: uuidText,
  expiresAt: instant,
  deliveryStatus: v.optional(v.literal("sent_to_provider")),
});

/**
 * The grant is null while there is none, and it shows its target only in masked form. Each event's
 * metadata is an open record, so readers cannot count on particular keys in it.
 */
export const recoveryGetOutput = v.object({
  ...caseState,
  accountRef: uuidText,
  methods: v.array(maskedMethod),
  signInGeneration: nonNegativeInteger,
  findings: v.array(
    v.object({
      evidenceVersion: positiveInteger,
      findings: v.string(),
      provenance: v.array(v.string()),
      supports: v.array(v.string()),
      contradicts: v.array(v.string()),
    }),
  ),
  evidenceRefs: v.array(v.string()),
  grant: v.nullable(v.object({ expiresAt: instant, target: maskedTarget })),
  events: v.array(
    v.object({
      state: recoveryStateSchema,
      version: positiveInteger,
      reason: v.nullable(v.string()),
      metadata: v.record(v.string(), v.any()),
      createdAt: instant,
    }),
  ),
});

/**
 * The literal status means that a case in any other state has no valid context answer.
 */
export const recoveryContextOutput = v.object({ status: v.literal("approvedForCompletion"), target: maskedTarget, expiresAt: instant });

export const recoveryCompleteOutput = v.object({ status: v.literal("completed"), receiptId: uuidText });

/** The operator's side of a recovery. */
export const resolverRecoveryContract = {
  list: declare({ method: "GET", path: "/platform/recovery/cases", output: recoveryListOutput }),
  openCase: declare({ method: "POST", path: "/platform/recovery/cases", successStatus: 201, input: v.any(), output: recoveryStateOutput }),
  getCase: declare({ method: "GET", path: "/platform/recovery/cases/{caseId}", input: uncheckedCaseInput, output: recoveryGetOutput }),
  recordFindings: declare({
    method: "POST",
    path: "/platform/recovery/cases/{caseId}/findings",
    successStatus: 200,
    input: uncheckedCaseInput,
    output: recoveryStateOutput,
  }),
  approve: declare({
    method: "POST",
    path: "/platform/recovery/cases/{caseId}/approve",
    successStatus: 200,
    input: uncheckedCaseInput,
    output: recoveryApproveOutput,
  }),
  decline: declare({
    method: "POST",
    path: "/platform/recovery/cases/{caseId}/decline",
    successStatus: 200,
    input: uncheckedCaseInput,
    output: recoveryStateOutput,
  }),
  deliverReference: declare({
    method: "POST",
    path: "/platform/recovery/cases/{caseId}/deliver-reference",
    successStatus: 200,
    input: uncheckedCaseInput,
    output: recoveryDeliverOutput,
  }),
};

/** The side of the person who lost their sign-in methods. */
export const publicRecoveryContract = {
  claimantContext: declare({
    method: "POST",
    path: "/public/recovery/claimant-context",
    successStatus: 200,
    input: v.any(),
    output: recoveryContextOutput,
  }),
  sendTargetCode: declare({ method: "POST", path: "/public/recovery/target-code", successStatus: 202, input: v.any(), output: acceptedOutput }),
  complete: declare({ method: "POST", path: "/public/recovery/complete", successStatus: 200, input: v.any(), output: recoveryCompleteOutput }),
};

/**
 * Holds only the claimant's side; the operator's side is exported separately and joined into the
 * platform contract.
 */
export const publicContract = { recovery: publicRecoveryContract };
