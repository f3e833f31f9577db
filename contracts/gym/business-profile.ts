/*
 * Describes reading a gym's profile and changing its time zone or its name. Both writes carry a
 * request key, and their answers pair the stored value with a replayed flag. A change of zone
 * moves day boundaries, so it also needs an explicit confirmation, which a change of name does
 * not.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { businessNameSchema, clientRefSchema, instant, nonEmptyText, trimmedText } from "@/contracts/fields/fields";

/** Any zone name, not only those offered when a gym is set up. */
export const businessTimezoneNameSchema = trimmedText(1, 64);

/**
 * Holds both zones, so the change can be shown without a second read. The name of the person may
 * be null, but it may not be empty.
 */
export const businessTimezoneLastChangedOutput = v.object({
  oldTimezone: nonEmptyText,
  newTimezone: nonEmptyText,
  changedAt: instant,
  changedByDisplayName: v.nullable(nonEmptyText),
});

/**
 * canEditTimezone comes with the profile, so a screen can decide about the control before a write
 * is tried.
 */
export const businessProfileOutput = v.object({
  name: v.string(),
  city: v.nullable(v.string()),
  timezone: v.string(),
  currency: v.string(),
  canEditTimezone: v.boolean(),
  timezoneLastChanged: v.nullable(businessTimezoneLastChangedOutput),
});

/**
 * Only the value true passes for the confirmation; false, "true" or a missing key fails. The zone
 * is checked for its length alone, so an invented name of 1 to 64 characters passes here and is
 * left to the refusal "this time zone is not known".
 */
export const updateBusinessTimezoneInput = v.strictObject({
  timezone: businessTimezoneNameSchema,
  /** Stored records keep their instant; day labels and new records follow the new zone. */
  confirmDayBoundaryShift: v.literal(true),
  requestKey: clientRefSchema,
});

export const updateBusinessTimezoneOutput = v.object({ timezone: nonEmptyText, replayed: v.boolean() });

export const updateBusinessNameInput = v.strictObject({ name: businessNameSchema, requestKey: clientRefSchema });

export const updateBusinessNameOutput = v.object({ name: nonEmptyText, replayed: v.boolean() });

/**
 * The change of zone declares a refusal because its schema cannot tell whether a zone exists.
 */
export const businessProfileContract = {
  get: declare({ method: "GET", path: "/business-profile", summary: "Read the selected gym business profile", output: businessProfileOutput }),
  updateTimezone: declare({
    method: "PUT",
    path: "/business-profile/timezone",
    summary: "Change the selected gym's business timezone",
    input: updateBusinessTimezoneInput,
    output: updateBusinessTimezoneOutput,
    refuses: ["this time zone is not known"],
  }),
  updateName: declare({
    method: "PUT",
    path: "/business-profile/name",
    summary: "Rename the selected gym",
    input: updateBusinessNameInput,
    output: updateBusinessNameOutput,
  }),
};
