/*
 * Builds the `messageDrafts` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const messageDraftsFamily = family("messageDrafts", {});
