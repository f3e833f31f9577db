/*
 * Defines the `taxSettings` family with an empty set of calls.
 */
import { family } from "../calls/family";

export const taxSettingsFamily = family("taxSettings", {});
