/*
 * Builds the `accessGrants` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const accessGrantsFamily = family("accessGrants", {});
