/*
 * Builds the `businessProfile` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const businessProfileFamily = family("businessProfile", {});
