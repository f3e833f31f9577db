/*
 * Follows one supplier advance through creation, replacement and voiding, and checks after the
 * steps what the totals show, which repeats are replayed and who is refused. The steps build on
 * each other, so their order matters.
 */
import { admin, gym, owner } from "@/server/testing/sample-gym";

test("a balance is corrected version by version and counts for nothing once it is voided", async () => {
  // Gives undefined when no total of this kind exists, which is what the voided balance must lead
  // to.
  const due = async () => (await owner.api.openingBalances.list()).totals.find(({ kind }) => kind === "supplier_advance");
  const party = { type: "supplier" as const, name: "Old supplier" };
  const book = { branchId: gym.branchId, currency: "INR", cutoverDate: "2026-01-01", reference: "Page 3" };
  const balance = { kind: "supplier_advance" as const, party, amountMinor: 5000, ...book, requestKey: "balance" };
  await expect(owner.api.openingBalances.create({ ...balance, currency: "USD" })).rejects.toMatchObject({ status: 400 });
  const { item } = await owner.api.openingBalances.create(balance);
  // The same request key returns the first item again, and the count of 1 below proves that no
  // second balance was stored.
  expect(await owner.api.openingBalances.create(balance)).toEqual({ item, replayed: true });
  expect(await due()).toMatchObject({ amountMinor: 5000, count: 1 });

  const replace = {
    openingBalanceId: item.id,
    expectedVersion: 0,
    action: "replace" as const,
    amountMinor: 4000,
    reason: "Counted again",
    requestKey: "replace",
  };
  const { correction } = await owner.api.openingBalances.correct(replace);
  expect(correction).toMatchObject({ version: 1, previousAmountMinor: 5000, correctedAmountMinor: 4000, evidenceReference: null });
  expect((await owner.api.openingBalances.correct(replace)).replayed).toBe(true);
  // A new key makes this a fresh request, so version 0 is now out of date and is refused.
  await expect(owner.api.openingBalances.correct({ ...replace, requestKey: "stale" })).rejects.toMatchObject({ status: 409 });

  const voiding = { openingBalanceId: item.id, expectedVersion: 1, action: "void" as const, reason: "Paid back", requestKey: "void" };
  await owner.api.openingBalances.correct(voiding);
  expect(await due()).toBeUndefined();
  // The version is right this time, so the refusal comes from the void itself.
  await expect(owner.api.openingBalances.correct({ ...voiding, expectedVersion: 2, requestKey: "again" })).rejects.toMatchObject({ status: 409 });
  // Voiding keeps the recorded 5000 and brings only the effective amount to 0.
  expect((await owner.api.openingBalances.list()).items[0]).toMatchObject({ id: item.id, status: "voided", effectiveAmountMinor: 0, amountMinor: 5000 });
  await expect(admin.api.openingBalances.list()).rejects.toMatchObject({ status: 403 });
});
