/*
 * Tests which gym the background task may pull and when the task is registered. The setup stores
 * the one state in which a pull is allowed, with the remembered account, the last gym and the
 * cached session all agreeing, and each case then disturbs one part of it. The device's task
 * functions are mocked, while the stored state goes through the real modules.
 */
import { SESSION_CACHE_KEY } from "@/api/cached-session";
import { ioOrDefault } from "@/data/local/scopes/scope-io";
import type { Scope } from "@/data/local/scopes/scope-store";
import { wipeScopesOnSignOut } from "@/data/local/scopes/scope-wipes";
import { markBindingUnconfirmed, rememberSessionAccount } from "@/data/local/scopes/session-account";
import { resetDatabases } from "@/platform/database/database-testing";
import { secureStorage } from "@/platform/storage/secure-storage";
import { registerBackgroundSync, resolveBackgroundScope, runBackgroundSync, STAFF_SYNC_TASK_NAME } from "./background-sync";

// Jest lifts this call above the imports, so `background-sync` already receives the mocks.
// Registering returns a promise because the code calls `catch` on its result.
jest.mock("@/platform/device/background-task", () => ({
  defineBackgroundTask: jest.fn(),
  mayRunInBackground: jest.fn(),
  registerBackgroundTask: jest.fn(async () => undefined),
}));
const { defineBackgroundTask, mayRunInBackground, registerBackgroundTask } = jest.requireMock("@/platform/device/background-task");

const scope: Scope = { accountId: "asha", businessId: "a" };
const cacheSessionOf = (accountId: string) =>
  secureStorage.setItem(SESSION_CACHE_KEY, JSON.stringify({ user: { id: accountId }, session: { id: "s", expiresAt: "2031-01-01T00:00:00Z" } }));

beforeEach(async () => {
  resetDatabases();
  await rememberSessionAccount("asha");
  await ioOrDefault().rememberScope(scope);
  await cacheSessionOf("asha");
});
afterEach(() => wipeScopesOnSignOut());

test("the entry defines the task, which runs without any screen", async () => {
  // Loading the entry is what defines the task. The function handed over is then run as the system
  // would run it, with nothing mounted.
  require("@/features/start/background-sync-task");
  const [[name, run]] = defineBackgroundTask.mock.calls;
  expect(name).toBe(STAFF_SYNC_TASK_NAME);
  expect(await run()).toBe("success");
});

// No open gym and the same open gym both allow a pull; a different one forbids it. The remembered
// account must equal both the scope's account and that of the cached session, so changing either
// stored id is enough to stop it.
test.each<{ state: string; arrange: () => unknown; pulls: boolean }>([
  { state: "the last gym of the account that is signed in", arrange: () => undefined, pulls: true },
  { state: "the same, when it is also the open one", arrange: () => ioOrDefault().rememberActiveScope(scope), pulls: true },
  { state: "another gym is open", arrange: () => ioOrDefault().rememberActiveScope({ ...scope, businessId: "b" }), pulls: false },
  { state: "the account is not confirmed", arrange: markBindingUnconfirmed, pulls: false },
  { state: "the last gym is another account's", arrange: () => rememberSessionAccount("ben"), pulls: false },
  { state: "the session is another account's", arrange: () => cacheSessionOf("ben"), pulls: false },
  { state: "there is no session", arrange: () => secureStorage.deleteItem(SESSION_CACHE_KEY), pulls: false },
  { state: "there is no last gym", arrange: () => ioOrDefault().forgetLastScope(), pulls: false },
])("in the background, $state: pulled $pulls", async ({ arrange, pulls }) => {
  await arrange();
  expect(await resolveBackgroundScope()).toEqual(pulls ? scope : null);
  // Having nothing to pull is also a success, so the answer is the same in each case.
  expect(await runBackgroundSync()).toBe("success");
});

// Only a clear "no" prevents registration; when the question itself fails, the answer is taken as
// yes.
test.each([
  { status: "free", answer: async () => true, registers: true },
  { status: "restricted", answer: async () => false, registers: false },
  { status: "unreadable", answer: () => Promise.reject(new Error("no answer")), registers: true },
])("with background work $status the task is registered: $registers", async ({ answer, registers }) => {
  // Calls add up from case to case, and the restricted one expects none.
  registerBackgroundTask.mockClear();
  mayRunInBackground.mockImplementation(answer);
  await registerBackgroundSync();
  // The second value is the minimum interval in minutes.
  expect(registerBackgroundTask.mock.calls).toEqual(registers ? [["tovrek-staff-sync", 15]] : []);
});
