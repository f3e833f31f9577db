/*
 * Builds the `membershipPaymentFollowUps` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const membershipPaymentFollowUpsFamily = family("membershipPaymentFollowUps", {});
