/*
 * Checks how long a write is held under its request key, what ends the hold, and how the outcome
 * of a call is read. Most tests share one scope, cleared before each, and pass the time in as a
 * number, so no clock has to be faked.
 */
import { areSavesHeld } from "@/api/held-saves";
import { noteSave } from "@/api/saves";
import { armAttempt, attemptScope, classifyWriteFailure, clearAttempt, peekAttempt, withTimeout } from "./write-attempts";

const scope = attemptScope({ accountId: "a", businessId: "g", command: "plan-save", entity: "new" });
/**
 * Counts on through the tests, so that two minted keys are not equal by chance.
 */
let minted = 0;
const arm = (now: number, name = "Gold") => armAttempt({ scope, now, mint: () => `plan-${++minted}`, build: (requestKey) => ({ requestKey, plan: { name } }) });

beforeEach(() => clearAttempt(scope));

test("for ten minutes from its first arming a write stays as it was first built", () => {
  const first = arm(0);
  // The limit itself still belongs to the hold: at 600,000 ms "Silver" is ignored and the same
  // object comes back; one millisecond later it is built anew.
  expect(arm(600_000, "Silver")).toBe(first);
  // The payload is frozen to its inner objects, so a repeat cannot differ from what was sent
  // first.
  expect(() => Object.assign(first.payload.plan, { name: "Silver" })).toThrow();
  const next = arm(600_001, "Silver");
  expect([next.payload.plan.name, next.requestKey === first.requestKey]).toEqual(["Silver", false]);
});

test("a value that comes back is another write, although an old one for it is held", () => {
  const keyOf = (value: string) => armAttempt({ scope: `plans:${value}`, setting: "plans:", mint: () => `plans-${++minted}`, build: () => value }).requestKey;
  const off = keyOf("off");
  expect(keyOf("off")).toBe(off);
  // Shares the `setting` with "off" and so ends what was held for it.
  keyOf("on");
  expect(keyOf("off")).not.toBe(off);
  // `beforeEach` clears another scope; left here, this one would still count as held further down.
  clearAttempt("plans:off");
});

test("an attempt that was found too old is gone for good", () => {
  arm(0);
  expect(peekAttempt(scope, 600_001)).toBeNull();
  // The late look has removed it, so an earlier time does not bring it back.
  expect(peekAttempt(scope, 0)).toBeNull();
});

test("a write that is under way or unclear would be lost with the application", async () => {
  const answer = Promise.withResolvers<void>();
  const sent = noteSave(() => answer.promise);
  expect(areSavesHeld()).toBe(true);
  answer.resolve();
  await sent;
  expect(areSavesHeld()).toBe(false);
  arm(Date.now());
  expect(areSavesHeld()).toBe(true);
});

test("a body that cannot be built leaves nothing behind", () => {
  const build = () => {
    throw new Error("no draft");
  };
  expect(() => armAttempt({ scope, mint: () => "k", build })).toThrow("no draft");
  expect(peekAttempt(scope)).toBeNull();
});

test("a call passes on what came of it, unless its time ran out first", async () => {
  const refusal = { status: 409 };
  await expect(withTimeout(Promise.resolve("saved"))).resolves.toBe("saved");
  await expect(withTimeout(Promise.reject(refusal))).rejects.toBe(refusal);
  await expect(withTimeout(new Promise(() => {}), 5)).rejects.toMatchObject({ timedOut: true, message: "Tovrek did not answer in time." });
});

// A status is also read from a string or from `statusCode`. 408 is the exception among these 4xx
// codes: after a timeout nobody knows whether the write was made.
test.each([
  { failure: { status: 429 }, kind: "definite" },
  { failure: { status: "409", code: "CONFLICT" }, kind: "definite" },
  { failure: { statusCode: 404 }, kind: "definite" },
  { failure: { status: 408 }, kind: "ambiguous" },
  { failure: null, kind: "ambiguous" },
])("the failure $failure is $kind", ({ failure, kind }) => expect(classifyWriteFailure(failure)).toBe(kind));
