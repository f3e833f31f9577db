/*
 * Joins the register, bill, payout, credit, claim and summary procedures into one family named
 * supplierFinance, each under its own key; it adds no checks or logic itself.
 */
import { family } from "@/server/calls/family";
import { expenseClaimProcedures } from "./expense-claims";
import { supplierBillProcedures, supplierRegister } from "./supplier-bills";
import { supplierCreditProcedures, supplierPayoutProcedures } from "./supplier-payouts";
import { supplierSummary } from "./supplier-summary";

export const supplierFinanceFamily = family("supplierFinance", {
  suppliers: supplierRegister,
  bills: supplierBillProcedures,
  payouts: supplierPayoutProcedures,
  credits: supplierCreditProcedures,
  claims: expenseClaimProcedures,
  summary: supplierSummary,
});
