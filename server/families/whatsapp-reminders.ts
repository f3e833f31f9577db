/*
 * Defines the `whatsappReminders` family with an empty set of calls.
 */
import { family } from "../calls/family";

export const whatsappRemindersFamily = family("whatsappReminders", {});
