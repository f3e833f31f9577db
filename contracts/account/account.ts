/*
 * Describes in valibot what the account calls take and answer. Three calls are also bound to a
 * method and a path through declare; the other schemas are exported on their own. Where v.object
 * is used, unknown keys are dropped from the result, while v.strictObject refuses them, so adding
 * a key to a strict shape breaks a reader that still has the old one.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import {
  branchNameSchema,
  businessNameSchema,
  citySchema,
  codeSchema,
  currencySchema,
  emailSchema,
  fullNameSchema,
  instant,
  mobileNumberSchema,
  nonEmptyText,
  text,
  timezoneSchema,
  trimmedText,
  uuidText,
} from "@/contracts/fields/fields";

export const accountSchema = v.object({ id: nonEmptyText, email: nonEmptyText, displayName: v.nullable(v.string()) });

/**
 * The keys are in snake case, unlike those of the other shapes here, and are not renamed on the
 * way. The start may be null but its key must be there.
 */
export const membershipSchema = v.object({
  business_id: nonEmptyText,
  business_name: nonEmptyText,
  role: nonEmptyText,
  /** Null counts as not started. */
  starts_at: v.nullable(v.string()),
});

export const meOutput = v.object({ account: accountSchema, memberships: v.array(membershipSchema) });

/**
 * Both flags are required and a third provider is refused. The two answers that carry this shape
 * change together with it.
 */
const providers = v.strictObject({ google: v.boolean(), apple: v.boolean() });

export const providersOutput = v.strictObject({ providers });

export const onboardingOutput = v.strictObject({ providers, onboardingCompleted: v.boolean() });

/**
 * The optional fields may be left out, but null does not pass for them.
 */
export const ownerOnboardingInput = v.object({
  fullName: fullNameSchema,
  mobileNumber: v.optional(mobileNumberSchema),
  businessName: businessNameSchema,
  city: citySchema,
  branchName: v.optional(branchNameSchema),
  timezone: timezoneSchema,
  currency: currencySchema,
  branchPlans: v.optional(v.boolean()),
});

/**
 * The literal lets only true through: an answer that says false fails as a whole. The plans flag
 * may be missing, so a reader must treat undefined as a case of its own.
 */
export const ownerOnboardingOutput = v.object({
  businessId: nonEmptyText,
  branchId: nonEmptyText,
  onboardingCompleted: v.literal(true),
  branchPlansEnabled: v.optional(v.boolean()),
});

/**
 * The words under refuses are the same as those of AccountRefusal, by which the phone knows the
 * reason, so both must be changed together.
 */
export const accountProcedures = {
  me: declare({ method: "GET", path: "/me", summary: "Signed-in staff account", output: meOutput }),
  onboarding: declare({ method: "GET", path: "/onboarding", summary: "Signed-in staff onboarding state", output: onboardingOutput }),
  onboardingOwner: declare({
    method: "POST",
    path: "/onboarding/owner",
    summary: "Create the signed-in account owner business",
    input: ownerOnboardingInput,
    output: ownerOnboardingOutput,
    refuses: ["onboarding is already complete"],
  }),
};

// Records of the service's other account calls.

export const sessionsOutput = v.object({
  sessions: v.array(
    v.object({
      id: uuidText,
      createdAt: instant,
      expiresAt: instant,
      current: v.boolean(),
      state: v.picklist(["active", "ended"]),
      userAgent: v.nullable(v.string()),
    }),
  ),
});

export const requestCodeInput = v.object({ email: emailSchema });

export const verifyCodeInput = v.object({ email: emailSchema, code: codeSchema });

/**
 * The same schema object under a second name: a change to the code check reaches the step-up too.
 */
export const stepUpInput = verifyCodeInput;

/**
 * Narrower than the role in the answers, which is any non-empty text. An invitation for an owner
 * fails here.
 */
export const invitableRoleSchema = v.picklist(["admin", "reception"]);

export const createInvitationInput = v.object({ email: emailSchema, role: invitableRoleSchema });

export const acceptInvitationInput = v.object({
  token: trimmedText(1, 512),
  fullName: fullNameSchema,
  mobileNumber: v.optional(mobileNumberSchema),
});

/**
 * Both literals fix the answer: it passes only if no account was created and onboarding is
 * complete.
 */
export const acceptInvitationOutput = v.object({
  account: v.object({ id: nonEmptyText, email: nonEmptyText }),
  businessId: nonEmptyText,
  role: nonEmptyText,
  createdAccount: v.literal(false),
  onboardingCompleted: v.literal(true),
});

export const socialProviderSchema = v.picklist(["google", "apple"]);

export const socialIdTokenInput = v.strictObject({ token: text(1, 8192) });

/**
 * Shared by the five callback fields of the two inputs below, so a new bound applies to all of
 * them.
 */
const callbackUrl = v.optional(text(1, 2048));

export const socialSignInInput = v.strictObject({
  provider: socialProviderSchema,
  callbackURL: callbackUrl,
  errorCallbackURL: callbackUrl,
  newUserCallbackURL: callbackUrl,
  requestSignUp: v.optional(v.boolean()),
  disableRedirect: v.optional(v.boolean()),
  idToken: v.optional(socialIdTokenInput),
});

/**
 * Has no newUserCallbackURL, requestSignUp or idToken. As the object is strict, a sign-in input
 * that carries one of them is refused here.
 */
export const linkSocialInput = v.strictObject({
  provider: socialProviderSchema,
  callbackURL: callbackUrl,
  errorCallbackURL: callbackUrl,
  disableRedirect: v.optional(v.boolean()),
});
