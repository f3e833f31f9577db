/*
 * Describes a member's notification inbox and the switches that mute announcements by push or
 * email. The list is read page by page: an answer's `nextCursor` goes back as the `cursor` of the
 * next call, and null ends the list. The paths start with `/me` and have no member id, so the
 * member has to come from the sign-in.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, integerFrom, nonNegativeInteger, text, uuidText } from "@/contracts/fields/fields";

// The inbox of the member's own application; the staff application calls none of this.

export const notificationCategorySchema = v.picklist(["urgent", "normal", "announcement"]);

/**
 * Separate from the category; the schema accepts any pairing of the two.
 */
export const notificationKindSchema = v.picklist(["announcement", "membership_ending_soon", "membership_expired", "payment_received"]);

/**
 * `link` and `readAt` may be null but not missing, as a nullable key is still required.
 */
export const memberNotificationSchema = v.strictObject({
  id: uuidText,
  businessName: v.string(),
  category: notificationCategorySchema,
  kind: notificationKindSchema,
  title: v.string(),
  body: v.string(),
  link: v.nullable(v.string()),
  createdAt: instant,
  readAt: v.nullable(instant),
});

/**
 * No default is set, so a missing `limit` stays undefined after parsing and the handler has to
 * choose one. A cursor must have 1 to 200 characters to be accepted back.
 */
const memberNotificationListInput = v.strictObject({ limit: v.optional(integerFrom(1, 50)), cursor: v.optional(text(1, 200)) });

/**
 * The limit of 50 matches the largest page that can be asked for; raise both together.
 */
const memberNotificationListOutput = v.strictObject({
  notifications: v.pipe(v.array(memberNotificationSchema), v.maxLength(50)),
  nextCursor: v.nullable(v.string()),
});

/**
 * Both switches are required, so an update replaces the pair and can't change just one of them.
 */
export const memberNotificationPreferencesSchema = v.strictObject({ muteAnnouncementPush: v.boolean(), muteAnnouncementEmail: v.boolean() });

export const memberNotificationsContract = {
  list: declare({
    method: "GET",
    path: "/me/notifications",
    summary: "The signed-in member's in-app notifications",
    input: memberNotificationListInput,
    output: memberNotificationListOutput,
  }),
  unread: declare({
    method: "GET",
    path: "/me/notifications/unread-count",
    summary: "Unread notification count",
    output: v.strictObject({ unread: nonNegativeInteger }),
  }),
  markRead: declare({
    method: "POST",
    path: "/me/notifications/{notificationId}/read",
    summary: "Mark one notification read",
    input: v.strictObject({ notificationId: uuidText }),
    output: v.strictObject({ notificationId: uuidText, read: v.literal(true) }),
  }),
  markAllRead: declare({
    method: "POST",
    path: "/me/notifications/read-all",
    summary: "Mark every notification read",
    output: v.strictObject({ marked: nonNegativeInteger }),
  }),
  preferences: declare({
    method: "GET",
    path: "/me/notification-preferences",
    summary: "Announcement mute switches",
    output: memberNotificationPreferencesSchema,
  }),
  setPreferences: declare({
    method: "POST",
    path: "/me/notification-preferences",
    summary: "Update announcement mute switches",
    input: memberNotificationPreferencesSchema,
    output: memberNotificationPreferencesSchema,
  }),
};
