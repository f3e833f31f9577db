/*
 * Runs the sign-in client as on a phone, with a map in place of the key store and a real test
 * server behind it. Each test loads the modules anew over an emptied store and replaces the global
 * fetch to delay, drop or hold requests. Most checks ask the server who is calling, or look into
 * the map, because what remains stored on the phone decides who is signed in. The last test ends
 * the shared time limit for good, so a test that needs answers has to stand before it.
 */
import { runInThisContext } from "node:vm";
import { startTestServer, type TestServer } from "@/server/testing/test-server";

/**
 * Jest lifts its mock calls above the imports and lets their factories use outer variables only if
 * the names begin with "mock".
 */
const mockKeyStore = new Map<string, string>();

// The immediate and the promised functions work on the same map, so a value written by one is seen
// by the other.
jest.mock("expo-secure-store", () => ({
  AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY: 1,
  getItem: (key: string) => mockKeyStore.get(key) ?? null,
  setItem: (key: string, value: string) => mockKeyStore.set(key, value),
  getItemAsync: async (key: string) => mockKeyStore.get(key) ?? null,
  setItemAsync: async (key: string, value: string) => mockKeyStore.set(key, value),
  deleteItemAsync: async (key: string) => mockKeyStore.delete(key),
}));
jest.mock("expo-network", () => ({ addNetworkStateListener: () => ({ remove: () => undefined }) }));
jest.mock("expo-linking", () => ({ createURL: (path: string, { scheme }: { scheme: string }) => `${scheme}://${path}` }));

/** Ends when the test says so: the true timers outlast the answers, and the test would wait two minutes for them. */
const mockLimit = new AbortController();
jest.mock("@/platform/network/answer-limit", () => ({ answerLimit: () => mockLimit.signal }));

let server: TestServer;

beforeEach(() => {
  // The application begins anew: its sign-in client also asks for the session by itself after each change.
  jest.resetModules();
  mockKeyStore.clear();
  // The phones' own fetch needs its native module.
  globalThis.fetch = runInThisContext("fetch");
});
beforeAll(async () => {
  globalThis.fetch = runInThisContext("fetch");
  server = await startTestServer();
  // The address is read once, when the modules load.
  process.env.EXPO_PUBLIC_API_URL = server.origin;
});
afterAll(() => server.close());

/**
 * Required at each call, since the modules are dropped before every test; within one test both
 * calls give the same instances.
 */
const phone = () => ({
  client: (require("./staff-auth") as typeof import("./staff-auth")).staffAuthClient!,
  api: (require("./staff-api") as typeof import("./staff-api")).staffApi!,
});

async function signIn(email: string): Promise<void> {
  const { client } = phone();
  await client.emailOtp.sendVerificationOtp({ email, type: "sign-in" });
  const { code } = (await server.trial(`code?email=${encodeURIComponent(email)}`)) as { code: string };
  expect((await client.signIn.emailOtp({ email, otp: code })).data?.user.email).toBe(email);
}

const OWNER = "owner@tovrek.test";
const RECEPTION = "reception@tovrek.test";

/** Whom the server takes for the one at this phone. */
const whoWorks = () =>
  phone()
    .api.base.me()
    .then(
      ({ account }) => account.email,
      () => null,
    );

describe.each([
  { sent: "answered before the sign-out", isAnswered: true },
  { sent: "that reaches the server after it", isAnswered: false },
])("a session read $sent, but heard late,", ({ isAnswered }) => {
  test.each([
    { rule: "leaves nobody signed in where the server has not heard of the sign-out", isHeard: false, next: null },
    { rule: "leaves the next one signed in", isHeard: true, next: RECEPTION },
    { rule: "leaves the next one signed in where the server has not heard of the sign-out", isHeard: false, next: RECEPTION },
  ])("$rule", async ({ isHeard, next }) => {
    const { client } = phone();
    await signIn(OWNER);
    // The next read renews the session.
    const tomorrow = Date.now() + 25 * 3_600_000;
    const clock = jest.spyOn(Date, "now").mockReturnValue(tomorrow);
    const network = globalThis.fetch;
    // Both functions get their real value at once, because a promise runs its executor
    // immediately.
    let letGo = () => {};
    const held = new Promise<void>((resolve) => (letGo = resolve));
    let noteSent = () => {};
    const isSent = new Promise<void>((resolve) => (noteSent = resolve));
    // A session read is held in both variants: either the server has answered it and the answer is
    // kept back, or the request itself leaves only after letGo. Sign-outs fail where the server is
    // not to hear of them, and everything else passes.
    globalThis.fetch = async (request, init) => {
      if (String(request).endsWith("/sign-out") && !isHeard) throw new Error("connect ECONNREFUSED");
      if (!String(request).endsWith("/get-session")) return network(request, init);
      const answer = isAnswered ? await network(request, init) : null;
      noteSent();
      await held;
      return answer ?? network(request, init);
    };
    const read = client.getSession().catch(() => null);
    // The sign-out must come after the read has started, or nothing would be late.
    await isSent;
    await client.signOut().catch(() => null);
    // The next sign-in finishes while the owner's read is still held.
    if (next) await signIn(next);
    letGo();
    await read;
    globalThis.fetch = network;
    // Asked of the server with the cookie the phone now holds: had the late answer been stored,
    // the owner would appear here.
    expect(await whoWorks()).toBe(next);
    clock.mockRestore();
  });
});

test("a phone keeps the session in its key store, and forgets it even when the server cannot be told", async () => {
  const { client, api } = phone();
  const email = OWNER!;
  await signIn(email);
  const { data } = await client.getSession();
  expect((await api.base.me()).account.id).toBe(data?.user.id);
  // Looks straight into the store, as the client's own answers would not show under which keys it
  // keeps things.
  expect(JSON.parse(mockKeyStore.get("tovrek_session_data") ?? "")).toMatchObject({ user: { id: data?.user.id, email }, session: { id: data?.session.id } });
  expect(mockKeyStore.get("tovrek_cookie")).toContain("tovrek_session");

  globalThis.fetch = async () => {
    throw Object.assign(new Error("connect ECONNREFUSED"), { code: "ECONNREFUSED" });
  };
  const failure = await client.signOut().catch((thrown) => thrown);
  expect([failure.name, failure.code]).toEqual(["NoAnswerError", undefined]);
  expect(await client.getCookie()).toBe("");
  // Searches all values at once for the session cookie's name, the owner's name and any e-mail
  // address.
  expect([...mockKeyStore.values()].join()).not.toMatch(/tovrek_session|Meera|@/);
});

test("over a dead connection a phone gives up what it asks about the session, and knows by itself when there is none", async () => {
  const { client } = phone();
  await signIn(OWNER);
  // Never answers and fails only when its signal is aborted, so a request sent without a signal
  // would hang.
  globalThis.fetch = (_request, init) => new Promise((_, fail) => init?.signal?.addEventListener("abort", () => fail(new Error("Aborted"))));
  const asked = Promise.allSettled([client.getSession(), client.signOut()]);
  // Gives both requests time to reach the replaced fetch: a listener added after the abort would
  // not be called.
  await new Promise((resolve) => setTimeout(resolve, 100));
  mockLimit.abort();
  expect(await asked).toMatchObject(Array(2).fill({ status: "rejected", reason: { name: "NoAnswerError" } }));
  // Fetch is still dead, so the phone answers this without the network, although its sign-out
  // failed.
  expect(await client.getSession()).toEqual({ data: null, error: null });
});
