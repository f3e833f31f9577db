/*
 * Builds two separate families, for plans and trial settings, without procedures.
 */
import { family } from "../calls/family";

export const membershipPlansFamily = family("membershipPlans", {});

export const memberTrialSettingsFamily = family("memberTrialSettings", {});
