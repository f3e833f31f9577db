/*
 * Builds the `supplierFinance` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const supplierFinanceFamily = family("supplierFinance", {});
