import { wipeScope } from "@/data/local/scopes/scope-wipes";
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
const attemptOf = (requestKey: string) => startPaymentAttempt(requestKey, INPUT, SUMMARY);

test("a report that a form left behind comes back as one that may have been saved, in its own gym alone", async () => {
  await paymentAttemptStore.forGym("a", "north").write(attemptOf("first"));
  const reopened = paymentAttemptStore.forGym("a", "north");
  expect(await reopened.read()).toEqual({ ...attemptOf("first"), wasAmbiguous: true });
  expect([await paymentAttemptStore.forGym("a", "south").read(), await paymentAttemptStore.forGym("b", "north").read()]).toEqual([null, null]);
  await reopened.clear();
  expect(await reopened.read()).toBeNull();
});

test("the late answer to a report that was dropped leaves the one that now stands alone", async () => {
  const gym = paymentAttemptStore.forGym("a", "late");
  await gym.settle("first", attemptOf("first"));
  expect(await gym.read()).toBeNull();
  await gym.write(attemptOf("second"));
  await gym.settle("first", null);
  expect((await gym.read())?.requestKey).toBe("second");
  await gym.settle("second", null);
  expect(await gym.read()).toBeNull();
});

test("a held report goes with the gym's copy", async () => {
  const gym = paymentAttemptStore.forGym("a", "wiped");
  await gym.write(attemptOf("first"));
  await wipeScope({ accountId: "a", businessId: "wiped" });
  expect(await gym.read()).toBeNull();
});
