/*
 * Builds the `membershipPeriods` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const membershipPeriodsFamily = family("membershipPeriods", {});
