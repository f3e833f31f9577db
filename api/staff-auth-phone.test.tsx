import { runInThisContext } from "node:vm";
import { startTestServer, type TestServer } from "@/server/testing/test-server";

const mockKeyStore = new Map<string, string>();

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

beforeAll(async () => {
  // The phones' own fetch needs its native module.
  globalThis.fetch = runInThisContext("fetch");
  server = await startTestServer();
  // The address is read once, when the modules load.
  process.env.EXPO_PUBLIC_API_URL = server.origin;
});
afterAll(() => server.close());

test("a phone keeps the session in its key store, and forgets it even when the server cannot be told", async () => {
  const client = (require("./staff-auth") as typeof import("./staff-auth")).staffAuthClient!;
  const api = (require("./staff-api") as typeof import("./staff-api")).staffApi!;
  const email = "owner@tovrek.test";

  await client.emailOtp.sendVerificationOtp({ email, type: "sign-in" });
  const { code } = (await server.trial(`code?email=${encodeURIComponent(email)}`)) as { code: string };
  expect((await client.signIn.emailOtp({ email, otp: code })).data?.user.email).toBe(email);
  const { data } = await client.getSession();
  expect((await api.base.me()).account.id).toBe(data?.user.id);
  expect(JSON.parse(mockKeyStore.get("tovrek_session_data") ?? "")).toMatchObject({ user: { id: data?.user.id, email }, session: { id: data?.session.id } });
  expect(mockKeyStore.get("tovrek_cookie")).toContain("tovrek_session");

  globalThis.fetch = async () => {
    throw Object.assign(new Error("connect ECONNREFUSED"), { code: "ECONNREFUSED" });
  };
  const failure = await client.signOut().catch((thrown) => thrown);
  expect([failure.name, failure.code]).toEqual(["NoAnswerError", undefined]);
  expect(await client.getCookie()).toBe("");
  expect([...mockKeyStore.values()].join()).not.toMatch(/tovrek_session|Meera|@/);
});

test("a phone gives up what it asks about the session over a dead connection", async () => {
  globalThis.fetch = (_request, init) => new Promise((_, fail) => init?.signal?.addEventListener("abort", () => fail(new Error("Aborted"))));
  const client = (require("./staff-auth") as typeof import("./staff-auth")).staffAuthClient!;
  const asked = Promise.allSettled([client.getSession(), client.signOut()]);
  await new Promise((resolve) => setTimeout(resolve, 100));
  mockLimit.abort();
  expect(await asked).toMatchObject(Array(2).fill({ status: "rejected", reason: { name: "NoAnswerError" } }));
});
