import type { PaymentCollectionMode, ReceivingAccountKind } from "@/contracts/payments/payment-collection-modes";
import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

export type PaymentCollection = { id: "current"; mode: PaymentCollectionMode; version: number; updatedAt: string | null };

export type ReceivingAccount = {
  id: string;
  /** Null for all branches. */
  branchId: string | null;
  kind: ReceivingAccountKind;
  label: string;
  active: boolean;
  version: number;
  createdAt: string;
  createdBy: string;
  updatedAt: string;
  updatedBy: string;
};

export const paymentCollections = recordKind<PaymentCollection>("paymentCollections");
export const receivingAccounts = recordKind<ReceivingAccount>("receivingAccounts");

/** How the gym collects membership payments; members pay to its own UPI code until the owner chooses. */
export function paymentCollection(records: Records): PaymentCollection {
  return records.get(paymentCollections, "current") ?? { id: "current", mode: "manual_upi", version: 0, updatedAt: null };
}
