/*
 * Drives the staff client in two ways. The outer tests talk to a test server, sign in with codes
 * it hands out, and follow the session through calls, sign-outs and network faults. The group
 * "every request" gives createStaffApi a send function of its own and looks at headers, saves and
 * the session epoch. Both use the same loaded modules, so epoch, shift and the state of the
 * session carry over from one test to the next. Failed calls are turned into values, so that a
 * test can check what a failure carries and also what it lacks.
 */
import { startTestServer, type TestServer } from "@/server/testing/test-server";
import { SaveBatch, subscribeSaves } from "./saves";

type Road = typeof import("./staff-api") & typeof import("./staff-auth") & typeof import("./session-epoch") & typeof import("./cached-session");

let server: TestServer;
let road: Road;

beforeAll(async () => {
  server = await startTestServer();
  // The address is read once, when the modules load.
  process.env.EXPO_PUBLIC_API_URL = server.origin;
  // Required here and not imported at the top: an import would run the modules before the address
  // is set, and staffApi would stay null.
  road = { ...require("./staff-api"), ...require("./staff-auth"), ...require("./session-epoch"), ...require("./cached-session") };
});

// A fault without a number of times, as in the last test, would otherwise meet the calls of
// whichever test follows.
afterEach(() => server.trial("faults", {}));
afterAll(() => server.close());

const { secureStorage } = require("@/platform/storage/secure-storage") as typeof import("@/platform/storage/secure-storage");
const cachedSession = async () => JSON.parse((await secureStorage.getItem(road.SESSION_CACHE_KEY)) ?? "null");

/**
 * The code has to be requested first; the test server then tells it for that address, in place of
 * a mailbox.
 */
async function signIn(email: string): Promise<void> {
  const client = road.staffAuthClient!;
  expect((await client.emailOtp.sendVerificationOtp({ email, type: "sign-in" })).error).toBeNull();
  const { code } = (await server.trial(`code?email=${encodeURIComponent(email)}`)) as { code: string };
  expect((await client.signIn.emailOtp({ email, otp: code })).data?.user.email).toBe(email);
}

/**
 * Both handlers go into one then, so the error thrown for a call that succeeded is not caught by
 * the second and fails the test.
 */
function failureOf(call: Promise<unknown>): Promise<Record<string, unknown>> {
  return call.then(
    () => {
      throw new Error("The call succeeded.");
    },
    (failure) => failure,
  );
}

test("a code signs staff in, calls and the session read know them, and a sign-out ends all of it", async () => {
  await signIn("owner@tovrek.test");

  const { data } = await road.staffAuthClient!.getSession();
  expect(data?.user).toMatchObject({ email: "owner@tovrek.test", name: "Meera Nair" });
  const { account, memberships } = await road.staffApi!.base.me();
  expect(account.id).toBe(data?.user.id);
  expect(await road.staffApi!.forBusiness(memberships[0]!.business_id).branches.list()).toContainEqual(expect.objectContaining({ name: "Marine Drive" }));
  // toEqual allows no further fields, so anything more that found its way into the cache, such as
  // a token, would fail here.
  expect(await cachedSession()).toEqual({
    user: { id: account.id, email: "owner@tovrek.test", name: "Meera Nair" },
    session: { id: data?.session.id, expiresAt: expect.stringMatching(/^20\d\d-/) },
  });

  expect((await road.staffAuthClient!.signOut()).error).toBeNull();
  expect(await cachedSession()).toBeNull();
  expect(await road.staffAuthClient!.getSession()).toEqual({ data: null, error: null });
  expect(await failureOf(road.staffApi!.base.me())).toMatchObject({ code: "UNAUTHORIZED", status: 401 });
});

/**
 * Only a 401 shows that the server has ended the session; any other failure gives false, and the
 * loop that waits for it asks again.
 */
const readIsRefused = ({ status }: { status?: number }) => status === 401;

/**
 * The error has a code as Node's network errors do. It must not reach the caller, who would take
 * it for a code of the server.
 */
const offline = async () => {
  throw Object.assign(new Error("connect ECONNREFUSED"), { code: "ECONNREFUSED" });
};
/**
 * Status 200 and valid JSON, yet not the server's answer: a sign-out that believed it would count
 * as done while the server still keeps the session.
 */
const behindAPortal = async () => Response.json({});

test.each([
  { where: "offline", answer: offline },
  { where: "behind a portal that says yes to everything", answer: behindAPortal },
])("a sign-out $where counts here, and is repeated before anybody else comes in", async ({ answer }) => {
  await signIn("owner@tovrek.test");
  const network = jest.spyOn(globalThis, "fetch").mockImplementation(answer);
  expect((await failureOf(road.staffAuthClient!.signOut())).code).toBeUndefined();
  // The network is still replaced, so this answer cannot come from the server: the sign-out is
  // remembered here.
  expect(await road.staffAuthClient!.getSession()).toEqual({ data: null, error: null });

  network.mockRestore();
  // The browser still holds the cookie, so the calls would be the owner's.
  expect((await road.staffApi!.base.me()).account.email).toBe("owner@tovrek.test");
  expect(await road.staffAuthClient!.getSession()).toEqual({ data: null, error: null });
  // No screen waits for the repeated sign-out: it ends soon after.
  const isHeard = () => road.staffApi!.base.me().then(() => false, readIsRefused);
  // Asks every 20 ms until the owner's cookie is refused. Should the repeated sign-out never reach
  // the server, Jest's time limit ends the test.
  while (!(await isHeard())) await new Promise((resolve) => setTimeout(resolve, 20));

  await signIn("reception@tovrek.test");
  expect((await road.staffAuthClient!.getSession()).data?.user.email).toBe("reception@tovrek.test");
});

test("a session read that is answered late leaves the next one signed in", async () => {
  await signIn("owner@tovrek.test");
  // Taken before the spy is set, so that the held request can still reach the real network.
  const send = globalThis.fetch;
  const [sent, letGo] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const network = jest.spyOn(globalThis, "fetch").mockImplementationOnce(async (request, init) => {
    sent.resolve();
    await letGo.promise;
    return send(request, init);
  });
  // The failure is handled from the start, since the read may fail long before the test awaits it.
  const late = failureOf(road.staffAuthClient!.getSession());
  // The read must have reached the replaced fetch before that is taken away, or it would go out at
  // once and not be late.
  await sent.promise;
  network.mockRestore();
  await road.staffAuthClient!.signOut();
  await signIn("reception@tovrek.test");
  // Only now does the owner's read go out, after the sign-out and the next sign-in.
  letGo.resolve();
  expect((await late).name).toBe("NoAnswerError");
  expect((await road.staffApi!.base.me()).account.email).toBe("reception@tovrek.test");
});

test("a wrong code is a refusal with its code, not a failure", async () => {
  await road.staffAuthClient!.emailOtp.sendVerificationOtp({ email: "admin@tovrek.test", type: "sign-in" });
  // The promise resolves here: a refused code is a result with an error in it, unlike a call that
  // gets no answer and rejects.
  expect(await road.staffAuthClient!.signIn.emailOtp({ email: "admin@tovrek.test", otp: "000000" })).toMatchObject({
    data: null,
    error: { code: "INVALID_OTP" },
  });
});

test("a refused call carries the server's reason; one without an answer neither code nor status", async () => {
  await signIn("owner@tovrek.test");
  // A read may be asked twice. With one fault only, a second request would succeed, so the 409
  // that arrives shows that a refusal is not asked again.
  await server.trial("faults", { path: "me", kind: "status", status: 409, error: "gym is being moved", times: 1 });
  expect(await failureOf(road.staffApi!.base.me())).toMatchObject({ status: 409, data: { error: "gym is being moved" } });

  // A page of the network is no answer of the server either, whatever its status.
  for (const fault of [{ kind: "no-answer" }, { kind: "page" }, { kind: "page", status: 403 }]) {
    // Two faults, because the second attempt of a read would otherwise get through and hide the
    // first failure.
    await server.trial("faults", { path: "me", ...fault, times: 2 });
    const failure = await failureOf(road.staffApi!.base.me());
    expect(failure).toBeInstanceOf(Error);
    expect([failure.code, failure.status, failure.statusCode]).toEqual([undefined, undefined, undefined]);
  }
});

test("a GET procedure stays a GET with an input as long as a pull's cursor", async () => {
  await signIn("owner@tovrek.test");
  const [membership] = (await road.staffApi!.base.me()).memberships;
  // The membership is read before the reset, and the list of calls checked below holds nothing but
  // the pull.
  await server.trial("reset", { members: 30 });
  // What the server makes of such a cursor does not matter here.
  await road
    .staffApi!.forBusiness(membership!.business_id)
    .staffSync.pull({ cursor: "x".repeat(4096), limit: 500 })
    .catch(() => undefined);
  // The cursor's 4,096 characters stay well below the 14,000 that staff-api allows for an address.
  // A single entry also shows that the pull was sent once.
  expect(await server.trial("calls")).toEqual([expect.objectContaining({ path: "staffSync.pull", method: "GET" })]);
});

describe("every request", () => {
  const refusal = (status: number) => Response.json({ json: { code: "REFUSED", status, message: "" } }, { status });
  // A 401 that is not the server's ends no session.
  const answers = { ok: Response.json({ json: {} }), refused: refusal(401), forbidden: refusal(403), portal: Response.json({}, { status: 401 }) };
  // The default for calls that do not care about the cookie; a case sets its own for one read.
  const readCookie = jest.fn(async (): Promise<string | null> => "tovrek_session.token=abc");
  // Gives a clone each time, because the body of a response can be read only once.
  const send = jest.fn(async (_request: unknown, _init?: RequestInit) => answers.ok.clone());
  // Headers turns names into lower case, so the expected names are written that way.
  const sentHeaders = () => Object.fromEntries(new Headers(send.mock.lastCall?.[1]?.headers));

  test.each([
    { rule: "names the gym of its client", businessId: "gym-1", cookie: "a=b", expected: { cookie: "a=b", "x-tovrek-business-id": "gym-1" } },
    { rule: "of a client without an id names no gym", businessId: "", cookie: "a=b", expected: { cookie: "a=b", "x-tovrek-business-id": undefined } },
    { rule: "goes without a cookie when there is none", businessId: "gym-1", cookie: "", expected: { cookie: undefined } },
    { rule: "goes without a cookie that cannot be read", businessId: "gym-1", cookie: new Error("locked"), expected: { cookie: undefined } },
  ])("$rule", async ({ businessId, cookie, expected }) => {
    if (typeof cookie === "string") readCookie.mockResolvedValueOnce(cookie);
    else readCookie.mockRejectedValueOnce(cookie);
    // A client of its own for each case; the one-time cookie above is used up by its single call.
    const api = road.createStaffApi("https://gym.test", readCookie, send);
    await api.forBusiness(businessId).branches.list();
    expect(sentHeaders()).toMatchObject({ "expo-origin": "tovrek://" });
    // Compared together with the name, so that a failing case tells which header was wrong. A
    // header that was not sent reads as undefined.
    for (const [name, value] of Object.entries(expected)) expect([name, sentHeaders()[name]]).toEqual([name, value]);
    // Holds within one shift and without a batch: forBusiness then hands out the client it has
    // kept.
    expect(api.forBusiness(businessId)).toBe(api.forBusiness(businessId));
  });

  test("that changes nothing anybody else shows is no save, also as a POST", async () => {
    const { members } = road.createStaffApi("https://gym.test", readCookie, send).forBusiness("gym-1");
    const heard = jest.fn();
    // The listener sits in a module that the other tests use as well, so it is taken off again at
    // the end.
    const stop = subscribeSaves(heard);
    await members.search({ query: "Asha" });
    expect(heard).not.toHaveBeenCalled();
    await members.archive({ memberId: "1" });
    expect(heard).toHaveBeenCalledTimes(1);
    stop();
  });

  test.each(["requestKey", "idempotencyKey"])("that repeats a save of unknown outcome says nothing of it without a session, by its %s", async (name) => {
    const { razorpayPayments } = road.createStaffApi("https://gym.test", readCookie, send).forBusiness("gym-1");
    const allocate = razorpayPayments.captures.allocate as (allocation: object) => Promise<unknown>;
    // The first attempt may have been carried out although no answer came. The 401 to the second
    // says nothing about the first, so passing on its status would make the save look refused.
    send.mockRejectedValueOnce(new TypeError("Network request failed")).mockResolvedValueOnce(answers.refused.clone());
    const failures = [await failureOf(allocate({ [name]: "key" })), await failureOf(allocate({ [name]: "key" }))];
    expect(failures.map(({ status }) => status)).toEqual([undefined, undefined]);
  });

  test("that is a save for want of a word in its declaration says so to developers once it repeats itself", async () => {
    const settings = process.env as Record<string, string | undefined>;
    const { NODE_ENV } = settings;
    settings.NODE_ENV = "development";
    const told = jest.spyOn(console, "error").mockImplementation();
    const { members } = road.createStaffApi("https://gym.test", readCookie, send).forBusiness("gym-1");
    // The notice comes when the count of calls in quick succession is exactly 20. Thirty calls go
    // past that, which shows that it is given once and not for each further call.
    for (let call = 0; call < 30; call += 1) await members.archive({ memberId: "1" });
    expect(told.mock.calls).toEqual([[expect.stringMatching(/^members\.archive .* changesNothingShown: true, .* contracts\/contract-method\.ts\.$/)]]);
    told.mockRestore();
    settings.NODE_ENV = NODE_ENV;
  });

  test("tells the epoch of a refused session once, until one is accepted", async () => {
    const { base } = road.createStaffApi("https://gym.test", readCookie, send);
    const advances: number[] = [];
    // The leading "ok" makes the session an accepted one, whatever the tests before have left;
    // otherwise the first refusal might be no news.
    for (const answer of ["ok", "portal", "refused", "refused", "forbidden", "refused", "ok", "refused"] as const) {
      const before = road.getStaffSessionEpoch();
      send.mockResolvedValueOnce(answers[answer].clone());
      await base.me().catch(() => undefined);
      advances.push(road.getStaffSessionEpoch() - before);
    }
    // The portal's 401 counts 0 and leaves the next refusal its 1. A 403 neither ends nor confirms
    // the session, so the refusal after it is still no news; only the later "ok" makes the last
    // one count.
    expect(advances).toEqual([0, 0, 1, 0, 0, 0, 0, 1]);
  });

  test.each([
    { rule: "reaches nobody once its sender has signed out", change: () => road.endStaffSession(), arrives: false },
    { rule: "reaches nobody once somebody else has signed in", change: () => road.nameStaff("reception"), arrives: false },
    { rule: "reaches its sender when they are back after their session ran out", change: () => road.nameStaff("owner"), arrives: true },
  ])("$rule, and ends no later session", async ({ change, arrives }) => {
    road.nameStaff("owner");
    road.establishStaffSession();
    const api = road.createStaffApi("https://gym.test", readCookie, send);
    const gym = api.forBusiness("gym-1");
    // Begun before the change, so it keeps the owner's shift even when a client is asked for with
    // it later.
    const batch = new SaveBatch();
    const answer = Promise.withResolvers<Response>();
    send.mockClear().mockReturnValueOnce(answer.promise);
    const late = failureOf(gym.branches.list());
    // Lets the request get past the reading of the cookie. If the shift changed before that, the
    // request would not be sent at all, and there would be no late answer to test.
    await new Promise(setImmediate);
    change();
    road.establishStaffSession();
    // Read after the change, so that an equal count below proves that the late 401 did not touch
    // the new session.
    const epoch = road.getStaffSessionEpoch();
    answer.resolve(answers.refused.clone());
    expect([(await late).status, road.getStaffSessionEpoch()]).toEqual([arrives ? 401 : undefined, epoch]);
    // Whatever follows from it would go out under another name.
    for (const client of [gym, api.forBusiness("gym-1", batch)]) await client.branches.list().catch(() => undefined);
    // The first request counts 1. The kept client and the batch's client add 2 when the owner is
    // back in the same shift, and none after the shift has changed.
    expect(send).toHaveBeenCalledTimes(arrives ? 3 : 1);
  });
});

test("a plain request gives back any answer of the server, and no other", async () => {
  await road.staffAuthClient!.signOut();
  // Through the contract's client a 401 would be a failure; here it comes back as a response whose
  // status the caller must look at.
  expect((await road.staffRest("/api/v1/legal-acceptance", { method: "POST" })).status).toBe(401);
  expect((await road.staffRest("/api/v1/rpc/nothing")).status).toBe(404);
  await server.trial("faults", { path: "legal-acceptance", kind: "page" });
  expect((await failureOf(road.staffRest("/api/v1/legal-acceptance", { method: "POST" }))).status).toBeUndefined();
});
