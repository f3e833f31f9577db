/*
 * Declares the calls for signing in by phone and for adding a phone to an account. Signing in
 * takes two calls: one asks for a code, the other returns it with the phone and channel. Adding
 * takes four, and the ceremonyId from the first answer must go along with the three that follow,
 * as it is what ties them together. Calls that ask for a code answer 202, those that check one
 * answer 200.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { codeSchema, phoneSchema, uuidText } from "@/contracts/fields/fields";

export const phoneChannelSchema = v.picklist(["sms", "whatsapp"]);

/**
 * Plain entries rather than a schema, so that they can be spread into a strict object together
 * with further keys.
 */
const phoneAndChannel = { phone: phoneSchema, channel: phoneChannelSchema };

export const phoneRequestCodeInput = v.strictObject(phoneAndChannel);

/**
 * Phone and channel are sent again with the code, because signing in has no ceremonyId to refer
 * back to.
 */
export const phoneVerifyCodeInput = v.strictObject({ ...phoneAndChannel, code: codeSchema });

export const acceptedOutput = v.object({ status: v.literal("accepted") });

export const authenticatedOutput = v.object({ status: v.literal("authenticated") });

// Adding a phone is one ceremony: first the account's e-mail address is proved, then the phone.

export const phoneAddEmailRequestInput = phoneRequestCodeInput;

/**
 * Differs from acceptedOutput by the ceremonyId, which the caller must keep until the phone is
 * verified.
 */
export const acceptedCeremonyOutput = v.object({ status: v.literal("accepted"), ceremonyId: uuidText });

/**
 * The key is emailCode here but code in the phone step. Both objects are strict, so a body meant
 * for one step fails in the other.
 */
const phoneAddEmailVerifyInput = v.strictObject({ ceremonyId: uuidText, emailCode: codeSchema });

export const identityVerifiedOutput = v.object({ status: v.literal("identity_verified") });

/**
 * Names no phone or channel: both were given when the ceremony began, and sending them again is
 * refused.
 */
const phoneAddRequestInput = v.strictObject({ ceremonyId: uuidText });

const phoneAddVerifyInput = v.strictObject({ ceremonyId: uuidText, code: codeSchema });

/**
 * The answer that ends the ceremony, and the only one in it that names the new method.
 */
export const phoneMethodOutput = v.object({ methodId: uuidText, kind: v.literal("phone"), state: v.literal("active") });

export const authContract = {
  phone: {
    requestCode: declare({
      method: "POST",
      path: "/auth/phone/request-code",
      successStatus: 202,
      summary: "Request a staff phone sign-in code",
      input: phoneRequestCodeInput,
      output: acceptedOutput,
    }),
    verifyCode: declare({
      method: "POST",
      path: "/auth/phone/verify-code",
      successStatus: 200,
      summary: "Verify a staff phone sign-in code",
      input: phoneVerifyCodeInput,
      output: authenticatedOutput,
    }),
  },
  phoneAdd: {
    requestEmailCode: declare({
      method: "POST",
      path: "/auth/phone/add/email/request-code",
      successStatus: 202,
      summary: "Start phone addition with an email proof code",
      input: phoneAddEmailRequestInput,
      output: acceptedCeremonyOutput,
    }),
    verifyEmailCode: declare({
      method: "POST",
      path: "/auth/phone/add/email/verify-code",
      successStatus: 200,
      summary: "Verify the email proof for phone addition",
      input: phoneAddEmailVerifyInput,
      output: identityVerifiedOutput,
    }),
    requestCode: declare({
      method: "POST",
      path: "/auth/phone/add/request-code",
      successStatus: 202,
      summary: "Send the code to the phone being added",
      input: phoneAddRequestInput,
      output: acceptedOutput,
    }),
    verifyCode: declare({
      method: "POST",
      path: "/auth/phone/add/verify-code",
      successStatus: 200,
      summary: "Verify the phone code and add the method",
      input: phoneAddVerifyInput,
      output: phoneMethodOutput,
    }),
  },
};
