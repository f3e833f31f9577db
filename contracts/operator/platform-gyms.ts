/*
 * Describes the platform operator's view of gyms: searching the directory, reading one gym and its
 * pending consent requests, and marking or purging test gyms. Directory and consent pages share
 * the same limit and signed cursor, and their answers include `asOf`, the moment they describe.
 * The calls for test gyms follow an order of growing effect: the preview shows counts, the mark
 * sets or clears the flag, and the purge asks for a typed name and a reason.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instantWithDigits, integerFrom, nonNegativeInteger, trimmedText, uuidText } from "@/contracts/fields/fields";

/**
 * Has no global flag, so `test` keeps no position between calls and the pattern can be shared.
 */
const CONTROL_CHARACTER = /\p{Cc}/u;

/**
 * Trimming comes first, so blanks at the ends don't count towards `max`, and a tab or line break
 * there is removed before the check. One inside the text is refused. A missing search is read as
 * an empty one.
 */
const searchText = (max: number) =>
  v.optional(
    v.pipe(
      v.string(),
      v.trim(),
      v.maxLength(max),
      v.check((value) => !CONTROL_CHARACTER.test(value), "invalid search"),
    ),
    "",
  );

/**
 * The 50 here matches the longest page in the outputs below.
 */
const pageLimit = v.optional(integerFrom(1, 50), 25);

/** A signed place in a list: its content, a point and the signature. */
const pageCursor = v.pipe(v.string(), v.maxLength(2048), v.regex(/^[A-Za-z0-9_-]+\.[A-Za-z0-9_-]{43}$/));

const microsecondInstant = instantWithDigits(6);

export const platformGymListInput = v.strictObject({
  q: searchText(80),
  city: searchText(120),
  blocked: v.optional(v.picklist(["all", "blocked", "unblocked"]), "all"),
  consent: v.optional(v.picklist(["all", "pending", "none"]), "all"),
  limit: pageLimit,
  cursor: v.optional(pageCursor),
});

/**
 * An answer without `isTest` is read as false instead of being refused.
 */
export const platformGymSummary = v.strictObject({
  businessId: uuidText,
  name: v.string(),
  isTest: v.optional(v.boolean(), false),
  city: v.nullable(v.string()),
  blocked: v.boolean(),
  branchCount: nonNegativeInteger,
  pendingConsent: v.boolean(),
});

export const platformGymPageOutput = v.strictObject({
  gyms: v.pipe(v.array(platformGymSummary), v.maxLength(50)),
  nextCursor: v.nullable(pageCursor),
  asOf: microsecondInstant,
});

export const platformGymGetInput = v.strictObject({ businessId: uuidText });

/**
 * The summary's entries are spread so that a gym has the same fields in the list and in detail.
 * `owner` may be null, and an owner's phone too.
 */
export const platformGymDetailOutput = v.strictObject({
  ...platformGymSummary.entries,
  owner: v.nullable(v.strictObject({ displayName: v.string(), email: v.string(), phone: v.nullable(v.string()) })),
  asOf: microsecondInstant,
});

export const platformGymConsentInput = v.strictObject({ businessId: uuidText, limit: pageLimit, cursor: v.optional(pageCursor) });

/**
 * Shared by both request types. `requestedDays` has to be present and can only be null.
 */
const pendingRequest = {
  id: uuidText,
  businessId: uuidText,
  submittedAt: microsecondInstant,
  expiresAt: microsecondInstant,
  requestedDays: v.null(),
};

/**
 * Only blocking and unblocking are accepted; any other request type makes the whole page invalid.
 */
export const platformGymPendingRequest = v.variant("requestType", [
  v.strictObject({ requestType: v.literal("gym_block"), ...pendingRequest }),
  v.strictObject({ requestType: v.literal("gym_unblock"), ...pendingRequest }),
]);

export const platformGymConsentPageOutput = v.strictObject({
  requests: v.pipe(v.array(platformGymPendingRequest), v.maxLength(50)),
  nextCursor: v.nullable(pageCursor),
  asOf: microsecondInstant,
});

export const testGymPreviewInput = v.strictObject({ businessId: uuidText });

/**
 * Required for both marking and purging.
 */
const reason = trimmedText(1, 500);

/**
 * One call works both ways: `isTest: false` takes the mark off again.
 */
export const testGymMarkInput = v.strictObject({ businessId: uuidText, isTest: v.boolean(), reason });

/**
 * Leaving out `deleteOrphanAccounts` means true, so a caller who wants to keep those accounts has
 * to send false.
 */
export const testGymPurgeInput = v.strictObject({
  businessId: uuidText,
  /** The gym's name as the operator types it. */
  confirmationName: trimmedText(1, 500),
  reason,
  deleteOrphanAccounts: v.optional(v.boolean(), true),
});

/**
 * The keys of `counts` are open, so another kind of record can be counted without a change here.
 */
export const testGymPreviewOutput = v.object({
  businessId: uuidText,
  name: v.string(),
  isTest: v.boolean(),
  counts: v.record(v.string(), nonNegativeInteger),
});

/**
 * Marking and purging share this answer, and `orphanAccounts` may be missing from it.
 */
export const testGymMutationOutput = v.object({ ok: v.literal(true), orphanAccounts: v.optional(nonNegativeInteger) });

/**
 * The search is a POST with its filters in the input, and `changesNothingShown` sets it apart from
 * the POSTs that mark and purge.
 */
export const platformGymsContract = {
  testPreview: declare({ method: "GET", path: "/platform/gyms/{businessId}/test-preview", input: testGymPreviewInput, output: testGymPreviewOutput }),
  markTest: declare({ method: "POST", path: "/platform/gyms/{businessId}/test-mark", input: testGymMarkInput, output: testGymMutationOutput }),
  purgeTest: declare({ method: "POST", path: "/platform/gyms/{businessId}/test-purge", input: testGymPurgeInput, output: testGymMutationOutput }),
  list: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/platform/gyms/search",
    summary: "Search the scoped gym directory",
    input: platformGymListInput,
    output: platformGymPageOutput,
  }),
  get: declare({
    method: "GET",
    path: "/platform/gyms/{businessId}",
    summary: "Read one gym and audit current owner contact disclosure",
    input: platformGymGetInput,
    output: platformGymDetailOutput,
  }),
  pendingRequests: declare({
    method: "GET",
    path: "/platform/gyms/{businessId}/consent-requests",
    summary: "Read minimized pending gym consent requests",
    input: platformGymConsentInput,
    output: platformGymConsentPageOutput,
  }),
};
