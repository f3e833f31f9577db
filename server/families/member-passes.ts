/*
 * Builds the `memberPasses` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const memberPassesFamily = family("memberPasses", {});
