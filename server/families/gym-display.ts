/*
 * Builds the `gymDisplay` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const gymDisplayFamily = family("gymDisplay", {});
