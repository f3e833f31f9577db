/*
 * Builds the `announcements` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const announcementsFamily = family("announcements", {});
