/*
 * Builds the `membershipInvoices` family from an empty table of procedures.
 */
import { family } from "../calls/family";

export const membershipInvoicesFamily = family("membershipInvoices", {});
