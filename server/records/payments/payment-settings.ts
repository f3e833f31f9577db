/*
 * Keeps how a gym collects membership payments and the accounts that receive them. The collection
 * mode is a single record under the fixed id "current", while receiving accounts are records of
 * their own.
 */
import type { InferOutput } from "valibot";
import type { receivingAccountOutput } from "@/contracts/payments/payment-collection";
import type { PaymentCollectionMode } from "@/contracts/payments/payment-collection-modes";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

export type PaymentCollection = { id: "current"; mode: PaymentCollectionMode; version: number; updatedAt: string | null };

export type ReceivingAccount = Omit<InferOutput<typeof receivingAccountOutput>, "editable">;

export const paymentCollections = recordKind<PaymentCollection>("paymentCollections");
export const receivingAccounts = recordKind<ReceivingAccount>("receivingAccounts");

/** How the gym collects membership payments; members pay to its own UPI code until the owner chooses. */
export function paymentCollection(records: Records): PaymentCollection {
  // Reading stores nothing: version 0 with a null updatedAt tells this default from a mode that
  // was saved.
  return records.get(paymentCollections, "current") ?? { id: "current", mode: "manual_upi", version: 0, updatedAt: null };
}
