/*
 * Builds the `staffSync` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const staffSyncFamily = family("staffSync", {});
