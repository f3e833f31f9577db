/*
 * Builds the `membershipPayments` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const membershipPaymentsFamily = family("membershipPayments", {});
