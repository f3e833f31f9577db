/*
 * Builds the `memberNotes` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const memberNotesFamily = family("memberNotes", {});
