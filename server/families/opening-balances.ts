/*
 * Builds the `openingBalances` family, whose table holds no procedures.
 */
import { family } from "../calls/family";

export const openingBalancesFamily = family("openingBalances", {});
