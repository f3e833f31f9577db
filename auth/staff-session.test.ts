/*
 * Drives sign-in, session reads and sign-out against a test server, with the real modules and a
 * local gym database. Most tests start by opening a gym, then disturb one step with a server fault
 * or a held request, and look at what is left on the phone: the database files, the remembered
 * account and the answer of the session probe. The modules keep their state between tests, so many
 * of them end with a sign-out.
 */
import { startTestServer, type TestServer } from "@/server/testing/test-server";

type Session = typeof import("./staff-session") &
  typeof import("./read-account") &
  typeof import("@/api/staff-api") &
  typeof import("@/data/local/scopes/session-account") &
  typeof import("@/data/local/sync/sync-engine");

const EMAIL = "reception@tovrek.test";

let server: TestServer;
let phone: Session & typeof import("@/data/local/sync/sync-state");

beforeAll(async () => {
  server = await startTestServer();
  // The address is read once, when the modules load.
  process.env.EXPO_PUBLIC_API_URL = server.origin;
  // Loaded with require at this point, since an import would run before the server has an address.
  // The modules are spread into one object, while their functions go on sharing the state of each
  // module.
  phone = {
    ...require("./staff-session"),
    ...require("./read-account"),
    ...require("@/api/staff-api"),
    ...require("@/data/local/scopes/session-account"),
    ...require("@/data/local/sync/sync-state"),
    ...require("@/data/local/sync/sync-engine"),
  };
});

// A fault may have repetitions left when a test ends, and would otherwise reach into the next one.
afterEach(() => server.trial("faults", {}));
afterAll(() => server.close());

const { listDriverDbFiles } = require("@/platform/database/database") as typeof import("@/platform/database/database");

/**
 * Signs in with a real code and pulls the first gym. It expects exactly one database afterwards,
 * so a copy of another gym left by an earlier test fails here.
 */
async function openGym(): Promise<void> {
  await phone.sendSignInCode(EMAIL);
  const { code } = (await server.trial(`code?email=${encodeURIComponent(EMAIL)}`)) as { code: string };
  expect(await phone.signInWithCode(EMAIL, code)).toMatchObject({ result: { ok: true }, state: { status: "signed-in", email: EMAIL } });
  const { account, memberships } = await phone.staffApi!.base.me();
  const scope = { accountId: account.id, businessId: memberships[0]!.business_id };
  phone.markEngineSignedIn(scope);
  await phone.setActiveScope(scope);
  await phone.pullNow(scope);
  expect(await listDriverDbFiles()).toHaveLength(1);
}

test("while a sign-out runs nobody counts as signed in, and nothing of the gym comes back", async () => {
  await openGym();
  // Holds the sign-out request at the network. The server is told last, so the sign-out stays
  // under way for as long as the test needs.
  const { promise: isLookedAt, resolve: letSignOutGo } = Promise.withResolvers<void>();
  const network = globalThis.fetch;
  const slowSignOut = jest.spyOn(globalThis, "fetch").mockImplementation(async (address, options) => {
    if (String(address).endsWith("/sign-out")) await isLookedAt;
    return network(address, options);
  });
  // Keeps the first session read unanswered for 100 ms, so that the sign-out overtakes it and its
  // answer must be dropped.
  await server.trial("faults", { path: "auth/get-session", kind: "delay", ms: 100, times: 1 });

  // One screen was just reading the session; another opens in the middle, as the live area does when it is drawn anew.
  const readBefore = phone.probeStaffSession();
  const leaving = phone.signOutStaff();
  // Both flags are set within the call itself, before the first step of the sign-out runs.
  expect([phone.isSigningOut(), phone.hasSignedOut()]).toEqual([true, true]);
  // Longer than the delay of 100 ms, so the overtaken answer has arrived by the time the second
  // screen asks.
  await new Promise((resolve) => setTimeout(resolve, 150));
  const readMeanwhile = phone.probeStaffSession();
  // The server still knows the session, and says whose it is.
  expect((await phone.askForAccount()).account.email).toBe(EMAIL);
  let answered = false;
  void readMeanwhile.then(() => {
    answered = true;
  });
  // The second probe waits for the end of the sign-out, so it must still be open after this pause.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect([phone.isSigningOut(), answered]).toEqual([true, false]);

  letSignOutGo();
  expect(await leaving).toEqual({ ok: true });
  expect(await Promise.all([readBefore, readMeanwhile])).toEqual([{ kind: "signed-out" }, { kind: "signed-out" }]);
  // A probe that finds nobody leaves hasSignedOut true; an online or offline result, or a
  // confirmed sign-in, resets it.
  expect([await listDriverDbFiles(), await phone.readSessionAccount(), phone.hasSignedOut()]).toEqual([[], null, true]);
  slowSignOut.mockRestore();
});

test("what an earlier installation left in the key store signs nobody in", async () => {
  await openGym();
  const { leaveEarlierInstallation } = require("./earlier-installation") as typeof import("./earlier-installation");
  await leaveEarlierInstallation();
  expect([await phone.probeStaffSession(), await phone.readSessionAccount()]).toEqual([{ kind: "signed-out" }, null]);
});

test("until a sign-in is confirmed, nobody's gym is asked for under the new account", async () => {
  await openGym();
  const scope = phone.getActiveScope()!;
  // The code is accepted but the session read that confirms it gets no answer, so the sign-in
  // fails although the server may have changed the session. The high count keeps later reads
  // unanswered too.
  await server.trial("faults", { path: "auth/get-session", kind: "no-answer", times: 100 });
  await phone.sendSignInCode("new@tovrek.test");
  const { code } = (await server.trial("code?email=new@tovrek.test")) as { code: string };
  const { runBackgroundSync } = require("@/data/local/sync/background-sync") as typeof import("@/data/local/sync/background-sync");
  expect(await phone.signInWithCode("new@tovrek.test", code)).toMatchObject({ result: { ok: false } });
  // This account has no gym: the server's refusal would take the copy along, unsent saves included.
  await phone.pullNow(scope);
  // After a restart only what is stored can tell.
  phone.clearBindingUnconfirmed();
  // The background run must end well without costing the earlier account its copy, which the count
  // below shows.
  expect(await runBackgroundSync()).toBe("success");
  expect(await listDriverDbFiles()).toHaveLength(1);
  await server.trial("faults", {});
  await phone.signOutStaff();
});

test.each([
  { who: "somebody else starts with a gym of their own", email: "owner@tovrek.test", gym: null },
  { who: "the same person goes on in theirs", email: EMAIL, gym: "gym" },
])("after a session has run out $who", async ({ email, gym }) => {
  await openGym();
  const { getSelectedBusinessId, setSelectedBusinessId } = require("./selected-gym") as typeof import("./selected-gym");
  setSelectedBusinessId("gym");
  // The session ends here without signOutStaff, so the clearing of the selection at the end of a
  // sign-out does not happen. The sign-in that follows has to decide whether the selected gym
  // stays.
  (require("@/api/session-epoch") as typeof import("@/api/session-epoch")).invalidateStaffSession();
  await phone.sendSignInCode(email);
  const { code } = (await server.trial(`code?email=${encodeURIComponent(email)}`)) as { code: string };
  expect(await phone.signInWithCode(email, code)).toMatchObject({ result: { ok: true } });
  expect(getSelectedBusinessId()).toBe(gym);
  await phone.signOutStaff();
});

test("a sign-in whose answer is lost may have changed the session all the same", async () => {
  await openGym();
  await phone.sendSignInCode("new@tovrek.test");
  const { code } = (await server.trial("code?email=new@tovrek.test")) as { code: string };
  // The phone sees a failed request and reports it as unreachable. The binding was marked as
  // unconfirmed before the request went out, so the pull below must leave the earlier account's
  // copy in place.
  await server.trial("faults", { path: "auth/sign-in/email-otp", kind: "cut-answer" });
  expect(await phone.signInWithCode("new@tovrek.test", code)).toMatchObject({ result: { ok: false } });
  await phone.pullNow(phone.getActiveScope()!);
  expect(await listDriverDbFiles()).toHaveLength(1);
  await phone.signOutStaff();
});

test("a sign-out that the server does not hear of still clears the phone, and says so", async () => {
  await openGym();
  await server.trial("faults", { path: "auth/sign-out", kind: "no-answer", times: 1 });
  // This sentence stands for a request that failed outright; an error answered by the server gives
  // another one. The local steps have run by then, so the phone is empty either way.
  expect(await phone.signOutStaff()).toEqual({ ok: false, message: "The API could not be reached from this device." });
  expect([await listDriverDbFiles(), (await phone.probeStaffSession()).kind]).toEqual([[], "signed-out"]);
});

test("no screen waits until a lost sign-out has been repeated, but the next sign-in does", async () => {
  await openGym();
  // Loses the sign-out on its way, which leaves it to be repeated by a later call.
  await server.trial("faults", { path: "auth/sign-out", kind: "no-answer", times: 1 });
  await phone.signOutStaff();
  await phone.sendSignInCode(EMAIL);
  const { code } = (await server.trial(`code?email=${encodeURIComponent(EMAIL)}`)) as { code: string };

  const { promise: isHeard, resolve: letSignOutGo } = Promise.withResolvers<void>();
  const network = globalThis.fetch;
  const sent: string[] = [];
  const silent = jest.spyOn(globalThis, "fetch").mockImplementation(async (address, options) => {
    // Keeps the part after "/auth", so the order of the requests can be compared.
    sent.push(String(address).replace(/.*\/auth/, ""));
    if (String(address).endsWith("/sign-out")) await isHeard;
    return network(address, options);
  });
  expect(await phone.probeStaffSession()).toEqual({ kind: "signed-out" });
  const entering = phone.signInWithCode(EMAIL, code);
  await new Promise((resolve) => setTimeout(resolve, 100));
  // The list covers the probe as well: it answered without a session read of its own, and the
  // sign-in request is still waiting behind the repeated sign-out.
  expect(sent).toEqual(["/sign-out"]);
  letSignOutGo();
  expect(await entering).toMatchObject({ result: { ok: true } });
  expect(await phone.probeStaffSession()).toMatchObject({ kind: "online", email: EMAIL });
  silent.mockRestore();
  await phone.signOutStaff();
});

test("refusals of the sign-in service have their sentences", () => {
  const used = "That code is not valid, has expired, or was already used.";
  // A bare 401 and an expired code share one sentence, a 500 falls through to the general one, and
  // a failure with neither status nor code counts as no answer.
  expect([{ code: "OTP_EXPIRED" }, { status: 401 }, { status: 429 }, { status: 500 }, {}].map(phone.messageForError)).toEqual([
    used,
    used,
    "Too many attempts. Wait a few minutes before requesting another code.",
    "Sign-in could not be completed. Try again.",
    "The API could not be reached from this device.",
  ]);
});
