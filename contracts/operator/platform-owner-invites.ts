/*
 * Declares how a platform operator lists, creates, revokes and resends invitations for first gym
 * owners. All four routes return the same strict invitation shape, singly or in a list, so a
 * change to that shape reaches each of them. Revoke and resend take nothing but the invitation's
 * id.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { emailSchema, instantWithDigits, integerFrom, positiveInteger, trimmedText, uuidText } from "@/contracts/fields/fields";

export const ownerInviteStatus = v.picklist(["pending", "accepted", "revoked", "expired"]);

/**
 * The check sees the text after the trimming step and refuses any Unicode control character, so a
 * tab or line break between two words fails.
 */
export const ownerInviteNoteSchema = v.pipe(
  trimmedText(1, 120),
  v.check((value) => !/\p{Cc}/u.test(value), "Remove control characters."),
);

const millisecondInstant = instantWithDigits(3);

/**
 * Being strict, this shape fails on an unlisted key instead of dropping it, so a new field must be
 * added here before it is returned. sendCount starts at 1.
 */
export const platformOwnerInvitation = v.strictObject({
  id: uuidText,
  email: v.string(),
  gymNote: v.nullable(v.string()),
  status: ownerInviteStatus,
  expiresAt: millisecondInstant,
  createdAt: millisecondInstant,
  lastSentAt: millisecondInstant,
  sendCount: positiveInteger,
  acceptedAt: v.nullable(millisecondInstant),
  revokedAt: v.nullable(millisecondInstant),
});

const invitationId = v.strictObject({ id: uuidText });

const invitationOutput = v.strictObject({ invitation: platformOwnerInvitation });

/**
 * The list's largest limit equals the output cap of 100. Create returns an invitation whether
 * created is true or false, so callers must read the flag.
 */
export const platformOwnerInvitesContract = {
  list: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/platform/owner-invites/list",
    summary: "List first-owner invitations",
    input: v.strictObject({ limit: v.optional(integerFrom(1, 100)) }),
    output: v.strictObject({ invitations: v.pipe(v.array(platformOwnerInvitation), v.maxLength(100)) }),
  }),
  create: declare({
    method: "POST",
    path: "/platform/owner-invites",
    summary: "Invite a new gym owner by exact email (step-up required)",
    input: v.strictObject({ email: emailSchema, gymNote: v.optional(ownerInviteNoteSchema) }),
    output: v.strictObject({ created: v.boolean(), invitation: platformOwnerInvitation }),
  }),
  revoke: declare({
    method: "POST",
    path: "/platform/owner-invites/{id}/revoke",
    summary: "Revoke a first-owner invitation (step-up required)",
    input: invitationId,
    output: invitationOutput,
  }),
  resend: declare({
    method: "POST",
    path: "/platform/owner-invites/{id}/resend",
    summary: "Extend and resend a first-owner invitation (step-up required)",
    input: invitationId,
    output: invitationOutput,
  }),
};
