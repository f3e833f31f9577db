/*
 * Builds the `members` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const membersFamily = family("members", {});
