/*
 * Builds the `branchCheckinSettings` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const branchCheckinSettingsFamily = family("branchCheckinSettings", {});
