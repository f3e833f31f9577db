/*
 * Builds the `memberPhotos` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const memberPhotosFamily = family("memberPhotos", {});
