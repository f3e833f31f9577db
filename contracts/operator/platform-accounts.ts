/*
 * Describes how a platform operator signs in by phone and looks up an account by a single
 * identifier. The phone calls reuse the schemas of the ordinary phone sign-in under paths of their
 * own. A lookup answers with masked sign-in methods and counts of them, not with full addresses.
 */
import * as v from "valibot";
import { acceptedOutput, authenticatedOutput, phoneRequestCodeInput, phoneVerifyCodeInput } from "@/contracts/account/phone-sign-in";
import { declare } from "@/contracts/fields/declare";
import { emailSchema, instant, nonEmptyText, nonNegativeInteger, phoneSchema, trimmedText, uuidText } from "@/contracts/fields/fields";

export const methodKindSchema = v.picklist(["email", "phone", "google", "apple"]);

export const methodStateSchema = v.picklist(["active", "suspended", "retired"]);

/** A sign-in method with its address masked. */
export const maskedMethod = v.object({ methodRef: uuidText, kind: methodKindSchema, state: methodStateSchema, mask: v.string() });

/**
 * The last three counts use the names of the method states.
 */
const signInState = v.object({
  generation: nonNegativeInteger,
  active: nonNegativeInteger,
  suspended: nonNegativeInteger,
  retired: nonNegativeInteger,
});

/**
 * Each option is strict, so exactly one identifier can be sent: an object with both `email` and
 * `phone` fits none of them.
 */
export const lookupAccountInput = v.union([
  v.strictObject({ accountRef: uuidText }),
  v.strictObject({ email: emailSchema }),
  v.strictObject({ phone: phoneSchema }),
  v.strictObject({ social: v.strictObject({ provider: v.picklist(["google", "apple"]), subject: trimmedText(1, 255) }) }),
]);

/**
 * An account that isn't found can be answered with nulls and an empty list; the call declares no
 * refusal for it.
 */
export const lookupAccountOutput = v.object({
  accountRef: v.nullable(uuidText),
  methods: v.array(maskedMethod),
  signInState: v.nullable(signInState),
});

/**
 * `stepUpValid` stands apart from the time, so a reader needn't know how long a step-up lasts.
 */
export const platformMeOutput = v.object({
  account: v.object({ id: nonEmptyText, email: nonEmptyText, displayName: v.nullable(v.string()) }),
  scopes: v.array(v.string()),
  stepUpAt: v.nullable(instant),
  stepUpValid: v.boolean(),
});

/**
 * Requesting a code answers 202, as the code is only accepted for sending; verifying it answers
 * 200.
 */
export const platformAuthContract = {
  lookupAccount: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/platform/auth/accounts/lookup",
    summary: "Resolve one account by one exact identifier",
    input: lookupAccountInput,
    output: lookupAccountOutput,
  }),
  phone: {
    requestCode: declare({
      method: "POST",
      path: "/platform/auth/phone/request-code",
      successStatus: 202,
      summary: "Request a platform operator phone sign-in code",
      input: phoneRequestCodeInput,
      output: acceptedOutput,
    }),
    verifyCode: declare({
      method: "POST",
      path: "/platform/auth/phone/verify-code",
      successStatus: 200,
      summary: "Verify a platform operator phone sign-in code",
      input: phoneVerifyCodeInput,
      output: authenticatedOutput,
    }),
  },
};
