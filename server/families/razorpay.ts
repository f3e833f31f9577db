/*
 * Builds two separate families, for configuration and payments, without procedures.
 */
import { family } from "../calls/family";

export const razorpayConfigFamily = family("razorpayConfig", {});

export const razorpayPaymentsFamily = family("razorpayPayments", {});
