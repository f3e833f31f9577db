/*
 * Builds the `gymSummary` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const gymSummaryFamily = family("gymSummary", {});
