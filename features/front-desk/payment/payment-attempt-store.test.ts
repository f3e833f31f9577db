/*
 * Checks the store of unconfirmed payment reports against the real scope and outbox modules, with
 * the Node version of secure storage. The tests share that storage, so each uses its own gym and
 * leaves it empty at the end; the exact count of unsent saves in the last one relies on it.
 */
import { ensureScopeReady, provideUnsentSummary } from "@/data/local/scopes/scope-decisions";
import { resetCopy, wipeScope } from "@/data/local/scopes/scope-wipes";
import { markEngineSignedIn, setActiveScope } from "@/data/local/sync/sync-state";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { paymentAttemptStore } from "./payment-attempt-store";
import { startPaymentAttempt } from "./payment-submission";

jest.mock("@/platform/storage/secure-storage", () => jest.requireActual("@/platform/storage/secure-storage.node"));

const INPUT = {
  memberId: "m",
  receivingBranchId: "b",
  amountMinor: 100,
  currency: "INR",
  method: "cash",
  reportedMoneyAt: null,
  reportedExternalReference: null,
};
const SUMMARY = { memberLabel: "Uma (4)", branchName: "Fort", amountMinor: 100, currency: "INR", method: "cash" };
/**
 * Calls with the same key must give equal attempts, since the first test compares a stored one
 * with a newly built one.
 */
const attemptOf = (requestKey: string) => startPaymentAttempt(requestKey, INPUT, SUMMARY);

test("a report that a form left behind comes back as one that may have been saved, in its own gym alone", async () => {
  await paymentAttemptStore.forGym("a", "north").write(attemptOf("first"));
  const reopened = paymentAttemptStore.forGym("a", "north");
  // `write` stores the attempt as it is; the mark is expected from `read`, which restores what it
  // finds.
  expect(await reopened.read()).toEqual({ ...attemptOf("first"), wasAmbiguous: true });
  // Same account with another gym, then another account with the same gym: both parts of the scope
  // count.
  expect([await paymentAttemptStore.forGym("a", "south").read(), await paymentAttemptStore.forGym("b", "north").read()]).toEqual([null, null]);
  await reopened.clear();
  expect(await reopened.read()).toBeNull();
});

test("the late answer to a report that was dropped leaves the one that now stands alone", async () => {
  const gym = paymentAttemptStore.forGym("a", "late");
  // Nothing is held yet, so no key matches and `settle` must not write the attempt it was given.
  await gym.settle("first", attemptOf("first"));
  expect(await gym.read()).toBeNull();
  await gym.write(attemptOf("second"));
  // The held key is "second", so this answer to "first" must not clear it.
  await gym.settle("first", null);
  expect((await gym.read())?.requestKey).toBe("second");
  await gym.settle("second", null);
  expect(await gym.read()).toBeNull();
});

test("a held report is an unsent save: its gym's copy stays when a colleague opens another gym, and goes only together with it", async () => {
  const left = { accountId: "a", businessId: "left" };
  const opened = { accountId: "b", businessId: "opened" };
  const gym = paymentAttemptStore.forGym("a", "left");
  await gym.write(attemptOf("first"));
  expect(await readUnsentOutboxSummary()).toEqual({ total: 1, scopes: [left] });
  markEngineSignedIn();
  await setActiveScope(opened);
  // Also when it was not there yet as the saves were counted.
  for (const summary of [readUnsentOutboxSummary, async () => ({ total: 0, scopes: [] })]) {
    // The first summary reports the held payment, the second claims zero unsent saves. The report
    // has to survive opening the other gym in both cases.
    provideUnsentSummary(summary);
    await ensureScopeReady(opened);
    expect((await gym.read())?.requestKey).toBe("first");
  }
  // A reset keeps the report; the wipe below removes it.
  await resetCopy(left);
  expect((await gym.read())?.requestKey).toBe("first");
  await wipeScope(left);
  expect(await gym.read()).toBeNull();
});
