/*
 * Sets up a sample gym's money settings through the same calls that its owner would use, dated
 * back to when the gym or its second member was created. Versions are passed along as those calls
 * expect them: 0 for what is new, the returned one for what was just made.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { members } from "@/server/records/members/member";
import { businessDateAt } from "@/server/store/business-dates";

export function seedTaxSettings({ as, gym, owner }: SampleGymSeed): void {
  const { update, upsertRate } = as(owner, gym.createdAt).taxSettings;
  update({
    expectedVersion: 0,
    baseCurrency: gym.currency,
    taxRegistrationStatus: "registered",
    taxRegistrationNumber: "32ABCDE1234F1Z5",
    taxEnabled: true,
  });
  // No id and version 0 together ask for a new rate, so both calls below can share this.
  const rate = { rateId: null, expectedVersion: 0, effectiveFrom: businessDateAt(gym.createdAt, gym.timezone) };
  // Basis points are hundredths of a percent: 1850 is 18.5 %. This rate stays disabled.
  upsertRate({ ...rate, name: "GST with cess", rateBasisPoints: 1850, enabled: false });
  upsertRate({ ...rate, name: "GST", rateBasisPoints: 1800, enabled: true });
}

export function seedReceivingAccounts({ as, gym, owner, branches: { main } }: SampleGymSeed): void {
  const { create, update } = as(owner, gym.createdAt).receivingAccounts;
  const [old] = create({ kind: "bank", label: "Old savings account", branchId: null }).accounts;
  // Once inactive, the account is no longer offered as a receiving place, though money may still
  // be confirmed there.
  if (old) update({ id: old.id, expectedVersion: old.version, active: false });
  // The drawer belongs to one branch; accounts with a null branchId serve all of them.
  create({ kind: "cash_drawer", label: `Drawer at ${main.name}`, branchId: main.id });
  create({ kind: "upi_vpa", label: "UPI code at the desk", branchId: null });
  create({ kind: "bank", label: "Current account", branchId: null });
}

/** What the gym's earlier book still held when its first members were entered here. */
export function seedOpeningBalances({ as, records, gym, owner, branches: { main } }: SampleGymSeed): void {
  // With fewer than two members no opening balance is made at all.
  const [first, second] = records.all(members);
  if (!first || !second) return;
  const { create, correct } = as(owner, second.createdAt).openingBalances;
  const book = { branchId: main.id, currency: gym.currency, cutoverDate: businessDateAt(second.createdAt, gym.timezone) };
  create({ ...book, kind: "member_advance", party: { type: "member", memberId: second.id }, amountMinor: 50_000, reference: "Ledger page 12" });
  create({
    ...book,
    kind: "supplier_due",
    party: { type: "supplier", name: "Periyar Water Cans" },
    amountMinor: 124_000,
    reference: "Bills of the last month",
  });
  const due = { kind: "member_due", party: { type: "member", memberId: first.id }, amountMinor: 90_000, reference: "Ledger page 7" } as const;
  // The balance is created while the argument is built, so its id is there for the correction,
  // which replaces 90_000 by 60_000.
  correct({
    openingBalanceId: create({ ...book, ...due }).item.id,
    expectedVersion: 0,
    action: "replace",
    amountMinor: 60_000,
    reason: "Half of the month was paid in cash",
    evidenceReference: "Receipt book, number 88",
  });
}
