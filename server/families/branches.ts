/*
 * Builds the `branches` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const branchesFamily = family("branches", {});
