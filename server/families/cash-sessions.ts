/*
 * Builds the `cashSessions` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const cashSessionsFamily = family("cashSessions", {});
