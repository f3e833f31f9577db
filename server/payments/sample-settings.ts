import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { members } from "@/server/records/members/members";
import { type OpeningBalance, openingBalances } from "@/server/records/payments/opening-balances";
import { type ReceivingAccount, receivingAccounts } from "@/server/records/payments/payment-settings";
import { taxRates, taxSettings } from "@/server/records/payments/tax-settings";
import { businessDateAt } from "@/server/store/business-dates";

export function seedTaxSettings({ records, random, gym, owner }: SampleGymSeed): void {
  const at = gym.createdAt;
  records.put(taxSettings, {
    id: "current",
    taxRegistrationStatus: "registered",
    taxRegistrationNumber: "32ABCDE1234F1Z5",
    taxEnabled: true,
    version: 1,
    updatedAt: at,
  });
  const effectiveFrom = businessDateAt(at, gym.timezone);
  const written = { version: 1, createdAt: at, createdBy: owner.id, updatedAt: at, updatedBy: owner.id };
  records.put(taxRates, { id: random.id(), name: "GST with cess", rateBasisPoints: 1850, effectiveFrom, enabled: false, ...written });
  records.put(taxRates, { id: random.id(), name: "GST", rateBasisPoints: 1800, effectiveFrom, enabled: true, ...written });
}

export function seedReceivingAccounts({ records, random, gym, owner, branches: { main } }: SampleGymSeed): void {
  const account = (kind: ReceivingAccount["kind"], label: string, branchId: string | null, active = true) => {
    const written = { createdAt: gym.createdAt, createdBy: owner.id, updatedAt: gym.createdAt, updatedBy: owner.id };
    records.put(receivingAccounts, { id: random.id(), branchId, kind, label, active, version: 1, ...written });
  };
  account("bank", "Old savings account", null, false);
  account("cash_drawer", `Drawer at ${main.name}`, main.id);
  account("upi_vpa", "UPI code at the desk", null);
  account("bank", "Current account", null);
}

/** What the gym's earlier book still held when its first members were entered here. */
export function seedOpeningBalances({ records, random, gym, owner, branches: { main } }: SampleGymSeed): void {
  const [first, second] = records.all(members);
  if (!first || !second) return;
  const { createdAt } = second;
  const cutoverDate = businessDateAt(createdAt, gym.timezone);
  const book = { branchId: main.id, currency: gym.currency, cutoverDate, createdAt, createdBy: owner.id };
  const carry = (balance: Pick<OpeningBalance, "kind" | "party" | "amountMinor" | "reference"> & Partial<OpeningBalance>) =>
    records.put(openingBalances, { id: random.id(), ...book, corrections: [], ...balance });
  carry({ kind: "member_advance", party: { type: "member", memberId: second.id }, amountMinor: 50_000, reference: "Ledger page 12" });
  carry({ kind: "supplier_due", party: { type: "supplier", name: "Periyar Water Cans" }, amountMinor: 124_000, reference: "Bills of the last month" });
  carry({
    kind: "member_due",
    party: { type: "member", memberId: first.id },
    amountMinor: 90_000,
    reference: "Ledger page 7",
    corrections: [
      {
        version: 1,
        action: "replace",
        previousAmountMinor: 90_000,
        correctedAmountMinor: 60_000,
        reason: "Half of the month was paid in cash",
        evidenceReference: "Receipt book, number 88",
        createdBy: owner.id,
        createdAt,
      },
    ],
  });
}
