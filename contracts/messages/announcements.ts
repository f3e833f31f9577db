/*
 * Describes how staff preview, send, list and cancel announcements, and who in reception may send
 * them. One audience schema runs through the preview, the send and the stored announcement, so an
 * audience that can be counted can also be sent and read back. The objects are strict in both
 * directions: a new field in an answer has to be added here too, or the answer no longer matches.
 * The contract at the end ties the schemas to paths and to the refusals that a caller must expect.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, integerFrom, nonNegativeInteger, text, trimmedText, uuidText } from "@/contracts/fields/fields";
import { ANNOUNCEMENT_BODY_MAX, ANNOUNCEMENT_EXPIRING_DAYS_MAX, ANNOUNCEMENT_TITLE_MAX } from "./announcement-limits";

/**
 * `kind` selects exactly one shape, and each shape refuses the keys of the others: "gym" with a
 * `branchId` fails, and so does "branch" without one. Stored announcements are read through this
 * schema as well, so lowering the limit on `days` would make older ones with a larger value stop
 * matching.
 */
export const announcementAudienceSchema = v.variant("kind", [
  v.strictObject({ kind: v.literal("gym") }),
  v.strictObject({ kind: v.literal("branch"), branchId: uuidText }),
  v.strictObject({ kind: v.literal("plan"), planId: uuidText }),
  v.strictObject({ kind: v.literal("expiring"), days: integerFrom(1, ANNOUNCEMENT_EXPIRING_DAYS_MAX) }),
]);

/** Blanks are part of this key, unlike those of the other writes. */
export const announcementRequestKeySchema = text(8, 128);

const announcementStatusSchema = v.picklist(["scheduled", "sent", "cancelled"]);

/**
 * Title and body are measured after trimming, so 120 letters with a blank on either side still
 * fit. A missing `important` is read as false.
 */
export const announcementSendInput = v.strictObject({
  title: trimmedText(1, ANNOUNCEMENT_TITLE_MAX),
  body: trimmedText(1, ANNOUNCEMENT_BODY_MAX),
  important: v.optional(v.boolean(), false),
  audience: announcementAudienceSchema,
  /** Absent or null sends it at once. */
  scheduledAt: v.nullish(instant),
  requestKey: announcementRequestKeySchema,
});

export const announcementSendOutput = v.strictObject({
  id: uuidText,
  status: announcementStatusSchema,
  /** Null until the recipients are chosen. */
  recipientCount: v.nullable(nonNegativeInteger),
  replayed: v.boolean(),
});

/**
 * Takes the audience alone, so the reach can be counted before a title or body is written.
 */
export const announcementPreviewInput = v.strictObject({ audience: announcementAudienceSchema });

/**
 * The count is required here, whereas the answer to a send may have null in its place.
 */
export const announcementPreviewOutput = v.strictObject({ recipientCount: nonNegativeInteger });

export const announcementIdInput = v.strictObject({ announcementId: uuidText });

/**
 * The status can only be "cancelled"; a cancel that doesn't succeed has to be a refusal, not
 * another status.
 */
export const announcementCancelOutput = v.strictObject({ announcementId: uuidText, status: v.literal("cancelled") });

/**
 * Used once for push and once for email, so the two channels are counted apart and their numbers
 * can't be read as one total.
 */
const deliveryCounts = v.strictObject({
  sent: nonNegativeInteger,
  pending: nonNegativeInteger,
  skipped: nonNegativeInteger,
  failed: nonNegativeInteger,
});

/**
 * `scheduledAt` is always set here, although a send may leave it out, so an announcement sent at
 * once needs a time as well. Title and body have no length limit on reading, which keeps stored
 * texts valid if the limits for sending shrink.
 */
export const announcementSchema = v.strictObject({
  id: uuidText,
  title: v.string(),
  body: v.string(),
  important: v.boolean(),
  status: announcementStatusSchema,
  audience: announcementAudienceSchema,
  audienceLabel: v.nullable(v.string()),
  scheduledAt: instant,
  resolvedAt: v.nullable(instant),
  createdAt: instant,
  senderAssignmentId: uuidText,
  senderName: v.nullable(v.string()),
  recipientCount: v.nullable(nonNegativeInteger),
  readCount: nonNegativeInteger,
  delivery: v.strictObject({ push: deliveryCounts, email: deliveryCounts }),
});

export const announcementDetailOutput = announcementSchema;

/**
 * At most 100 announcements and no cursor: older ones beyond that can't be reached through this
 * list.
 */
export const announcementListOutput = v.strictObject({ announcements: v.pipe(v.array(announcementSchema), v.maxLength(100)) });

export const announcementAccessOutput = v.strictObject({ canSend: v.boolean() });

/**
 * Serves as a row of the list, as the input of a change and as its answer. The input's
 * `assignmentId` also fills the path.
 */
const announcementPermission = v.strictObject({ assignmentId: uuidText, canSend: v.boolean() });

export const announcementPermissionsOutput = v.strictObject({ permissions: v.array(announcementPermission) });

export const announcementPermissionSetInput = announcementPermission;

export const announcementPermissionSetOutput = announcementPermission;

/**
 * The words in `refuses` are also what the phone tells refusals apart by, and `MessagesRefusal`
 * repeats some of them, so rewording one here means changing it there. The POST calls name no
 * `successStatus` and rely on what `declare` assumes.
 */
export const announcementsContract = {
  access: declare({ method: "GET", path: "/announcements/access", summary: "Whether the caller may send announcements", output: announcementAccessOutput }),
  preview: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/announcements/preview",
    summary: "Count the members an audience would reach",
    input: announcementPreviewInput,
    output: announcementPreviewOutput,
    refuses: ["branch is deactivated", "branch not found", "membership plan not found"],
  }),
  send: declare({
    method: "POST",
    path: "/announcements",
    summary: "Send or schedule an announcement",
    input: announcementSendInput,
    output: announcementSendOutput,
    refuses: ["announcement not found", "branch is deactivated", "branch not found", "membership plan not found"],
  }),
  list: declare({
    method: "GET",
    path: "/announcements",
    summary: "Sent and scheduled announcements with delivery counts",
    output: announcementListOutput,
  }),
  detail: declare({
    method: "GET",
    path: "/announcements/{announcementId}",
    summary: "One announcement with delivery counts",
    input: announcementIdInput,
    output: announcementDetailOutput,
  }),
  cancel: declare({
    method: "POST",
    path: "/announcements/{announcementId}/cancel",
    summary: "Cancel a scheduled announcement",
    input: announcementIdInput,
    output: announcementCancelOutput,
    refuses: ["the announcement was cancelled already", "the announcement was sent already", "announcement not found"],
  }),
  permissions: declare({
    method: "GET",
    path: "/announcement-permissions",
    summary: "Reception announcement permissions (owner only)",
    output: announcementPermissionsOutput,
  }),
  setPermission: declare({
    method: "POST",
    path: "/announcement-permissions/{assignmentId}",
    summary: 'Switch "can send announcements" for a reception member (owner only)',
    input: announcementPermissionSetInput,
    output: announcementPermissionSetOutput,
    refuses: ["active reception member not found"],
  }),
};
