/*
 * Describes a gym's settings for WhatsApp reminders, the consent of each member and the list of
 * reminders with their delivery state. The settings and the consent are each read and changed on
 * one path, told apart by the method. Inputs are strict and refuse unknown keys, while outputs are
 * plain objects that drop them.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, integerFrom, lowerCasedUuid, nonNegativeInteger, uuidText } from "@/contracts/fields/fields";
import { WHATSAPP_RENEWAL_DAYS_MAX, WHATSAPP_RENEWAL_DAYS_MIN } from "./reminder-limits";

export const whatsappReminderKindSchema = v.picklist(["renewal_due", "payment_due"]);

/**
 * Four states, and `lastError` in the item isn't tied to any of them by the schema.
 */
export const whatsappReminderStatusSchema = v.picklist(["queued", "sent", "failed", "skipped"]);

/**
 * Plain entries rather than a schema, so that they can be spread into the read, the update and its
 * answer. A field added here appears in all three. Zero days is allowed: a reminder may go out on
 * the day the membership ends.
 */
const settings = { enabled: v.boolean(), renewalDaysBefore: integerFrom(WHATSAPP_RENEWAL_DAYS_MIN, WHATSAPP_RENEWAL_DAYS_MAX), paymentReminders: v.boolean() };

/**
 * `updatedAt` may be null on reading, but the answer to an update needs a time.
 */
export const whatsappReminderSettingsOutput = v.object({ ...settings, updatedAt: v.nullable(instant), canManage: v.boolean() });

/**
 * All three settings are required, so an update replaces them as a whole. `updatedAt` and
 * `canManage` are refused, so what was read can't be sent back unchanged.
 */
export const whatsappReminderSettingsUpdateInput = v.strictObject(settings);

export const whatsappReminderSettingsUpdateOutput = v.object({ ...settings, updatedAt: instant });

/**
 * Holds no yes or no: PUT records the consent and DELETE the opt-out, both with this same input.
 */
export const whatsappConsentInput = v.strictObject({ memberId: lowerCasedUuid });

/** Consent to promotional messages; reminders of renewals and payments go out whatever it says. */
export const whatsappConsentOutput = v.object({
  memberId: uuidText,
  optedIn: v.boolean(),
  optedInAt: v.nullable(instant),
  optedOutAt: v.nullable(instant),
  needsReconsent: v.boolean(),
  reconsentReason: v.nullable(v.picklist(["phone_changed", "no_phone"])),
});

/**
 * A missing `limit` is read as 25. The cursor is a UUID, as is the `nextCursor` that the list
 * returns.
 */
export const whatsappReminderListInput = v.strictObject({ limit: v.optional(integerFrom(1, 100), 25), cursor: v.optional(uuidText) });

export const whatsappReminderItemOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  memberName: v.string(),
  kind: whatsappReminderKindSchema,
  status: whatsappReminderStatusSchema,
  attempts: nonNegativeInteger,
  lastError: v.nullable(v.string()),
  createdAt: instant,
  updatedAt: instant,
});

/**
 * The array itself has no upper limit; only the requested `limit`, at most 100, bounds a page.
 */
export const whatsappReminderListOutput = v.object({ reminders: v.array(whatsappReminderItemOutput), nextCursor: v.nullable(uuidText) });

export const whatsappRemindersContract = {
  getSettings: declare({
    method: "GET",
    path: "/whatsapp-reminder-settings",
    summary: "Read this gym’s WhatsApp reminder settings",
    output: whatsappReminderSettingsOutput,
  }),
  updateSettings: declare({
    method: "PUT",
    path: "/whatsapp-reminder-settings",
    successStatus: 200,
    summary: "Change this gym’s WhatsApp reminder settings (owner/admin)",
    input: whatsappReminderSettingsUpdateInput,
    output: whatsappReminderSettingsUpdateOutput,
  }),
  getConsent: declare({
    method: "GET",
    path: "/members/{memberId}/whatsapp-consent",
    summary: "Read one member’s WhatsApp consent (agreed unless opted out)",
    input: whatsappConsentInput,
    output: whatsappConsentOutput,
    refuses: ["member not found"],
  }),
  setConsent: declare({
    method: "PUT",
    path: "/members/{memberId}/whatsapp-consent",
    successStatus: 200,
    summary: "Record that a member agrees again (owner/admin)",
    input: whatsappConsentInput,
    output: whatsappConsentOutput,
    refuses: ["member not found"],
  }),
  clearConsent: declare({
    method: "DELETE",
    path: "/members/{memberId}/whatsapp-consent",
    successStatus: 200,
    summary: "Record a WhatsApp opt-out (owner/admin/reception)",
    input: whatsappConsentInput,
    output: whatsappConsentOutput,
    refuses: ["member not found"],
  }),
  listReminders: declare({
    method: "GET",
    path: "/whatsapp-reminders",
    summary: "List recent WhatsApp reminders for this gym, newest first",
    input: whatsappReminderListInput,
    output: whatsappReminderListOutput,
  }),
};
