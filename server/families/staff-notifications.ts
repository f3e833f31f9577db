import { family } from "../calls/family";

export const staffNotificationsFamily = family("staffNotifications", {});
