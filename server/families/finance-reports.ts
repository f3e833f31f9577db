/*
 * Builds the `financeReports` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const financeReportsFamily = family("financeReports", {});
