/*
 * Describes the staff's notification inbox for the selected gym: reading it by page, counting what
 * is unread and marking one or all as read. The list already has the unread count with it, so the
 * separate count call serves a reader that doesn't need the entries. Input and answer share one
 * page limit, which keeps the largest request within what the answer allows.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { instant, integerFrom, nonNegativeInteger, text, uuidText } from "@/contracts/fields/fields";

/** The longest page that a list call may ask for. */
export const STAFF_NOTIFICATION_LIMIT_MAX = 50;

export const staffNotificationKindSchema = v.picklist(["payment_reported", "payment_confirmed", "payment_resolved", "staff_joined", "support_answered"]);

/**
 * An unread notification still needs its `readAt` key, with null as the value.
 */
export const staffNotificationSchema = v.strictObject({
  id: uuidText,
  kind: staffNotificationKindSchema,
  title: v.string(),
  body: v.string(),
  link: v.nullable(v.string()),
  createdAt: instant,
  readAt: v.nullable(instant),
});

/**
 * Without a `limit` the parsed value has none, so the page size is the handler's choice.
 */
export const staffNotificationListInput = v.strictObject({
  limit: v.optional(integerFrom(1, STAFF_NOTIFICATION_LIMIT_MAX)),
  cursor: v.optional(text(1, 200)),
});

export const staffNotificationListOutput = v.strictObject({
  notifications: v.pipe(v.array(staffNotificationSchema), v.maxLength(STAFF_NOTIFICATION_LIMIT_MAX)),
  nextCursor: v.nullable(v.string()),
  /** All unread notifications, not only those of this page. */
  unread: nonNegativeInteger,
});

export const staffNotificationUnreadOutput = v.strictObject({ unread: nonNegativeInteger });

export const staffNotificationReadInput = v.strictObject({ notificationId: uuidText });

export const staffNotificationReadOutput = v.strictObject({ ok: v.boolean() });

/**
 * Zero is valid, so marking all as read when nothing is unread needs no refusal.
 */
export const staffNotificationReadAllOutput = v.strictObject({ marked: nonNegativeInteger });

/**
 * Only `markRead` names a refusal, since it alone takes the id of a notification.
 */
export const staffNotificationsContract = {
  list: declare({
    method: "GET",
    path: "/staff-notifications",
    summary: "The selected gym's staff notifications and unread count",
    input: staffNotificationListInput,
    output: staffNotificationListOutput,
  }),
  unread: declare({
    method: "GET",
    path: "/staff-notifications/unread-count",
    summary: "Unread staff notification count",
    output: staffNotificationUnreadOutput,
  }),
  markRead: declare({
    method: "POST",
    path: "/staff-notifications/{notificationId}/read",
    summary: "Mark one staff notification read",
    input: staffNotificationReadInput,
    output: staffNotificationReadOutput,
    refuses: ["notification not found"],
  }),
  markAllRead: declare({
    method: "POST",
    path: "/staff-notifications/read-all",
    summary: "Mark every current staff notification read",
    output: staffNotificationReadAllOutput,
  }),
};
