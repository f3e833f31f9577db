import { paymentAttemptStore } from "./payment-attempt-store";
import { startPaymentAttempt } from "./payment-submission";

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

test("a report that a form left behind comes back as one that may have been saved, in its own gym alone", () => {
  paymentAttemptStore.forGym("a", "north").write(attemptOf("first"));
  const reopened = paymentAttemptStore.forGym("a", "north");
  expect(reopened.read()).toEqual({ ...attemptOf("first"), wasAmbiguous: true });
  expect([paymentAttemptStore.forGym("a", "south").read(), paymentAttemptStore.forGym("b", "north").read()]).toEqual([null, null]);
  reopened.clear();
  expect(reopened.read()).toBeNull();
});

test("the late answer to a report that was dropped leaves the one that now stands alone", () => {
  const gym = paymentAttemptStore.forGym("a", "late");
  gym.settle("first", attemptOf("first"));
  expect(gym.read()).toBeNull();
  gym.write(attemptOf("second"));
  gym.settle("first", null);
  expect(gym.read()?.requestKey).toBe("second");
  gym.settle("second", null);
  expect(gym.read()).toBeNull();
});
