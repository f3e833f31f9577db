/*
 * Stages situations through the trial controls and checks their effect through the calls of a
 * signed-in client. Each test has a server of its own, started before it and closed after it, so
 * faults, clock and records do not carry over from one test to the next.
 */
import { branches } from "@/server/records/gyms";
import { startTestServer, type TestServer } from "@/server/testing/test-server";

let server: TestServer;
beforeEach(async () => {
  server = await startTestServer();
});
afterEach(() => server.close());

const owner = () => server.signIn("owner@tovrek.test");
const newGym = { fullName: "Nila Das", businessName: "Rope & Ring", city: "Pune", timezone: "Asia/Kolkata", currency: "INR" } as const;
/**
 * The tests compare this number before and after a step, so they do not depend on how many gyms
 * the server starts with.
 */
const gymCount = async () => ((await server.trial("records?kind=gyms")) as unknown[]).length;

test("the last code of an address can be read", async () => {
  server.service.codes.send("admin@tovrek.test", "012345");
  // The capital letter is on purpose: the control lowercases the address before it looks for the
  // code.
  expect(await server.trial("code?email=Admin@tovrek.test")).toEqual({ code: "012345" });
  await expect(server.trial("code?email=owner@tovrek.test")).rejects.toThrow("no code");
});

test("a reset makes the gym anew, with the same people and ids, and keeps who is signed in", async () => {
  const { base, accountId, gymId } = owner();
  const membersBefore = (await server.trial("records?kind=members")) as { id: string }[];
  // One branch is taken away first, so the five found after the reset show that the records were
  // made again and not merely left alone.
  server.service.store.write(() => server.records(gymId).remove(branches, server.records(gymId).all(branches)[0]?.id ?? ""));
  await server.trial("reset", { members: 40 });
  expect(await base.me()).toMatchObject({ account: { id: accountId }, memberships: [{ business_id: gymId }] });
  expect(await server.trial("records?kind=branches")).toHaveLength(5);
  const membersNow = (await server.trial("records?kind=members")) as { id: string }[];
  // A reset to 40 members leaves ten more than the server had at its start.
  expect(membersNow.length - membersBefore.length).toBe(10);
});

test("what came before a reset records nothing after it", async () => {
  const { base } = server.signIn("new@tovrek.test");
  // The delay keeps the call unanswered long enough for the reset below to overtake it.
  await server.trial("faults", { path: "onboardingOwner", kind: "delay", ms: 300 });
  // The handler is attached at once, because the call fails while the test awaits other things;
  // the failure becomes a value that can be compared later.
  const late = base.onboardingOwner(newGym).catch(() => "no answer");
  // Waits until the call is in the log. Without this the reset could run before the call had
  // arrived, and the test would prove nothing. Each round awaits a request, so the loop does not
  // block the server.
  while (((await server.trial("calls")) as unknown[]).length === 0);
  const before = await gymCount();
  await server.trial("reset", {});
  expect(await late).toBe("no answer");
  expect(await gymCount()).toBe(before);
});

test("the clock is set and goes on from there", async () => {
  await server.trial("clock", { now: "2031-03-01T04:30:00Z" });
  // The last digit of the seconds is left open because the clock keeps running: 04:30:00 to
  // 04:30:09 all match.
  expect(server.service.clock.now).toMatch(/^2031-03-01T04:30:0/);
  // Null returns the clock to the real time, here to within a second.
  await server.trial("clock", { now: null });
  expect(Math.abs(Date.parse(server.service.clock.now) - Date.now())).toBeLessThan(1000);
});

// The number says whether the server did the work before the answer went wrong. A lost or cut
// answer still leaves a gym behind, while the other two kinds stop the call before it makes one.
test.each([
  { kind: "no-answer", made: 0 },
  { kind: "lost-answer", made: 1 },
  { kind: "cut-answer", made: 1 },
  { kind: "page", made: 0 },
])("$kind leaves the caller without status and code, and $made gyms made", async ({ kind, made }) => {
  const before = await gymCount();
  await server.trial("faults", { path: "onboardingOwner", kind });
  const failure = await server
    .signIn("new@tovrek.test")
    .base.onboardingOwner(newGym)
    .catch((error: unknown) => error);
  expect(failure).toMatchObject({ message: expect.any(String) });
  // With neither field, the caller cannot tell from the error whether the gym was made.
  for (const field of ["code", "status"]) expect(failure).not.toHaveProperty(field);
  expect((await gymCount()) - before).toBe(made);
});

test("a call can be refused, handled twice or late, as often as asked, until all faults are cleared", async () => {
  const { base } = server.signIn("new@tovrek.test");
  // The star matches both procedures called next, and the two uses are spent on them, so the third
  // call gets through.
  await server.trial("faults", { path: "*", kind: "status", status: 403, error: "Not now.", times: 2 });
  for (const call of [base.me, base.onboarding]) await expect(call()).rejects.toMatchObject({ code: "FORBIDDEN", status: 403, data: { error: "Not now." } });
  await expect(base.me()).resolves.toBeDefined();

  await server.trial("faults", { path: "onboardingOwner", kind: "twice" });
  // The first handling makes the gym and the second one conflicts with it; the caller sees the
  // answer of the second.
  await expect(base.onboardingOwner(newGym)).rejects.toMatchObject({ status: 409 });

  await server.trial("faults", { path: "me", kind: "delay", ms: 120 });
  const started = performance.now();
  await base.me();
  // The limit lies a little under the 120 ms delay, which leaves room for the rounding of timers.
  expect(performance.now() - started).toBeGreaterThan(110);

  // Nine refusals are queued and none is used. Only the empty object after them, which clears the
  // list, lets the last call succeed.
  await server.trial("faults", { path: "me", kind: "status", status: 500, times: 9 });
  await server.trial("faults", {});
  await expect(base.me()).resolves.toBeDefined();
});

test("access ends at once and comes back under a new assignment with the old rights", async () => {
  const email = "reception@tovrek.test";
  const { base, api } = server.signIn(email);
  const first = (await server.trial("access", { email, ended: true })) as { assignmentId: string };
  // The client signed in before the access ended, so this shows that the change reaches a session
  // that is already open.
  expect(await base.me()).toMatchObject({ memberships: [] });
  await expect(api.financeCapabilities.mine()).rejects.toMatchObject({ status: 403 });

  const second = (await server.trial("access", { email, ended: false })) as { assignmentId: string };
  expect(second.assignmentId).not.toBe(first.assignmentId);
  const { grants } = await api.financeCapabilities.mine();
  // The grants hang on the assignment, so they are here only because they were copied to the new
  // one.
  expect(grants.length).toBeGreaterThan(0);
});

test("an online payment arrives as the payment service would report it", async () => {
  await server.trial("capture", { amountMinor: 150_000 });
  const { captures } = await owner().api.razorpayPayments.captures.list();
  // The amount picks this payment out of the others in the list. The request gave no test mode, so
  // false is the default of the control.
  expect(captures.filter(({ amountMinor }) => amountMinor === 150_000)).toMatchObject([{ testMode: false, allocated: false }]);
});

test("the calls are listed with what they sent and got", async () => {
  const { base } = owner();
  await base.me();
  await server.trial("faults", { path: "onboarding", kind: "no-answer" });
  await base.onboarding().catch(() => {});
  // The comparison is exact: neither the sign-in nor the requests to the controls appear in the
  // log.
  expect(await server.trial("calls")).toEqual([
    { path: "me", method: "GET", requestKey: null, status: 200 },
    { path: "onboarding", method: "GET", requestKey: null, status: null },
  ]);
});

test("unknown fields, unknown controls and secrets are refused, and without the option there are neither controls nor a log", async () => {
  await expect(server.trial("clock", { now: null, later: 1 })).rejects.toThrow("later");
  await expect(server.trial("toString")).rejects.toThrow("unknown control");
  await expect(server.trial("records?kind=sessions")).rejects.toThrow("secret");
  const closed = await startTestServer({ controls: false });
  expect((await fetch(`${closed.origin}/trial/calls`)).status).toBe(404);
  expect(closed.service.calls).toBeNull();
  await closed.close();
});
