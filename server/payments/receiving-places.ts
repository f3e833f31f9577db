import type { PaymentEndpointKind } from "@/contracts/payments/payment-methods";
import { type ReceivingAccount, receivingAccounts } from "@/server/records/payments/payment-settings";
import { type PaymentEndpoint, paymentEndpoints } from "@/server/records/payments/payments";
import type { Records } from "@/server/store/records";

/** Cash goes into its drawer and needs no place to be confirmed at. */
const KINDS: Readonly<Record<ReceivingAccount["kind"], PaymentEndpointKind | null>> = {
  bank: "bank_account",
  upi_vpa: "upi_merchant",
  cash_drawer: null,
};

const LABEL_MAX = 100;

/**
 * Where other money than cash can be confirmed as received at a branch: the active accounts of the gym's settings. The places that a
 * gym begins with serve only for a kind of which the branch has no account there, not even an inactive one.
 */
export function receivingPlaces(records: Records, branchId: string): PaymentEndpoint[] {
  const accounts = records
    .all(receivingAccounts)
    .toReversed()
    .filter((account) => servesBranch(account, branchId));
  const initial = records.all(paymentEndpoints).filter(({ kind }) => !accounts.some((account) => KINDS[account.kind] === kind));
  return [...accounts.filter(({ active }) => active).flatMap(placeOf), ...initial];
}

/** Whether money can have arrived there, also at a place that is no longer offered: somebody may have chosen it before. */
export function isReceivingPlace(records: Records, id: string, branchId: string): boolean {
  const account = records.get(receivingAccounts, id);
  return account ? KINDS[account.kind] !== null && servesBranch(account, branchId) : records.get(paymentEndpoints, id) !== undefined;
}

function servesBranch(account: ReceivingAccount, branchId: string): boolean {
  return account.branchId === null || account.branchId === branchId;
}

function placeOf({ id, kind, label, createdAt }: ReceivingAccount): PaymentEndpoint[] {
  const placeKind = KINDS[kind];
  return placeKind ? [{ id, kind: placeKind, label: label.slice(0, LABEL_MAX), createdAt }] : [];
}
