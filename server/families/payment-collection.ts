/*
 * Builds two separate families, for collection and receiving accounts, without procedures.
 */
import { family } from "../calls/family";

export const paymentCollectionFamily = family("paymentCollection", {});

export const receivingAccountsFamily = family("receivingAccounts", {});
