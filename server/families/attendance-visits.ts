/*
 * Builds the `attendanceVisits` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const attendanceVisitsFamily = family("attendanceVisits", {});
