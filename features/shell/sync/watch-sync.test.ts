/*
 * Runs `watchSync` against a test server, with mocks for what the tests must steer: the API
 * client, the foreground, the network and the pages per run. The server and the phone's storage
 * are set up once and carry over from test to test, so a test that bends shared state has to put
 * it back. `start` opens a watch, which begins a cycle by itself; most tests then await `runCycle`
 * to reach a settled view before they act.
 */
import { randomUUID } from "node:crypto";
import { createStaffApi } from "@/api/staff-api";
import type { Scope } from "@/data/local/scopes/scope-store";
import { confirmOnlineSessionAccount, consumeDataResetLoss, recordDataResetLoss, wipeScope } from "@/data/local/scopes/scope-wipes";
import { clearBindingUnconfirmed, markBindingUnconfirmed, rememberSessionAccount } from "@/data/local/scopes/session-account";
import { askForPull, pauseRun } from "@/data/local/sync/retry-pause";
import { addSyncListener, admitRun, markEngineSignedIn, sendSyncStatus } from "@/data/local/sync/sync-state";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { enqueueOfflineWrite, readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { holdGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import { type SignedIn, startTestServer, type TestServer } from "@/server/testing/test-server";
import { gymTimeZone, subscribeGymTimeZone } from "@/ui/text/gym-time-zone";
import { type SyncView, type SyncWatch, watchSync } from "./watch-sync";

/**
 * Filled once the server's address is known; the getter below hands out whichever client is
 * current. Jest lifts `jest.mock` above the imports and lets a factory use outer variables only if
 * their names begin with `mock`.
 */
const mockRoad: { staffApi: ReturnType<typeof createStaffApi> | null } = { staffApi: null };
jest.mock("@/api/staff-api", () => ({
  ...jest.requireActual("@/api/staff-api"),
  get staffApi() {
    return mockRoad.staffApi;
  },
}));

/**
 * Holds the listener of the latest subscription, so calling it plays a move to the front or away
 * from it.
 */
let mockComeToFront: (inForeground: boolean) => void = () => undefined;
jest.mock("@/platform/device/application-state", () => ({
  isInForeground: () => false,
  subscribeForeground: (listener: typeof mockComeToFront) => {
    mockComeToFront = listener;
    return () => undefined;
  },
}));

/**
 * Two handles, because a watch learns of the network in two ways: this value answers the one read
 * at its start, and `mockConnect` plays a later change.
 */
let mockIsConnected = true;
let mockConnect: (connected: boolean) => void = () => undefined;
jest.mock("@/platform/network/network-state", () => ({
  readNetworkState: async () => ({ connected: mockIsConnected, internetReachable: null }),
  subscribeNetworkState: (listener: (state: { connected: boolean }) => void) => {
    mockConnect = (connected) => listener({ connected });
    return () => undefined;
  },
}));

/** The sample gym then needs several runs, as one with many thousand members does. */
jest.mock("@/data/local/sync/sync-timing", () => ({ ...jest.requireActual("@/data/local/sync/sync-timing"), MAX_PAGES_PER_SYNC: 1 }));

let server: TestServer;
let desk: SignedIn;
let scope: { accountId: string; businessId: string };
let watch: SyncWatch | undefined;

beforeAll(async () => {
  server = await startTestServer();
  await server.trial("reset", { members: 500 });
  desk = server.signIn("owner@tovrek.test");
  scope = { accountId: desk.accountId, businessId: desk.gymId };
  mockRoad.staffApi = createStaffApi(server.origin, async () => desk.cookie);
  markEngineSignedIn(scope);
  await rememberSessionAccount(scope.accountId);
});
// Without the stop, the interval timer and the listeners of a watch would outlive its test.
afterEach(() => watch?.stop());
afterAll(() => server.close());

/**
 * `view` is changed in place, so a test that holds it sees the newest state, while `seen` keeps a
 * copy from each change. It starts empty: a field that was not told yet is undefined, not null.
 */
function start() {
  const view = {} as SyncView;
  const seen: SyncView[] = [];
  watch = watchSync(scope, (change) => seen.push({ ...Object.assign(view, change) }));
  return { view, seen, runCycle: watch.runCycle };
}

async function callsSince(before: number): Promise<string[]> {
  const calls = ((await server.trial("calls")) as { path: string }[]).slice(before).map(({ path }) => path);
  // Folds repeats in a row: pull, pull, create, pull becomes pull, create, pull. The order is
  // kept, but how many pages or sends it took does not matter.
  return calls.filter((path, index) => path !== calls[index - 1]);
}

test("a cycle sends, pulls, and sends what was saved meanwhile", async () => {
  await enqueueOfflineWrite(scope, buildAddMemberEnqueue({ displayName: "Saved before" }));
  const savedMeanwhile = new Promise<void>((resolve) => {
    // "syncing" marks the pull, which comes after the cycle's first send, so this save is left for
    // the second one. The listener removes itself first, or later pulls would add the member
    // again.
    const stop = addSyncListener(({ status }) => {
      if (status !== "syncing") return;
      stop();
      resolve(enqueueOfflineWrite(scope, buildAddMemberEnqueue({ displayName: "Saved meanwhile" })));
    });
  });
  const { view, runCycle } = start();
  await Promise.all([runCycle(), savedMeanwhile]);
  // Only the first three are compared, since a gym of this size goes on with further rounds.
  expect((await callsSince(0)).slice(0, 3)).toEqual(["members.create", "staffSync.pull", "members.create"]);
  expect(view).toMatchObject({ settled: "up-to-date", isPulling: false, isRunning: false, snapshot: { hasSnapshot: true } });
});

test("a copy that one run does not complete is completed by the next ones, and nobody is asked to go on with it meanwhile", async () => {
  await wipeScope(scope);
  const { view, seen, runCycle } = start();
  await runCycle();
  expect(view.snapshot).toMatchObject({ hasSnapshot: true, snapshotInProgress: false });
  // Such a state would make the bar say "Saved only in part — press Sync to go on" while the cycle
  // is still going on with it.
  expect(seen.filter(({ snapshot, isPulling, isRunning }) => snapshot?.snapshotInProgress && !isPulling && !isRunning)).toEqual([]);
});

test.each([
  { ends: "another cycle", end: (runCycle: () => Promise<void>) => runCycle() },
  { ends: "the return of the network", end: () => [false, true].forEach(mockConnect) },
])("a pull that waits for its next attempt does not count as syncing, and $ends ends the wait", async ({ end }) => {
  const { view, runCycle } = start();
  await runCycle();
  // The wait is so long that the last `await` is a check of its own: it completes in good time
  // only if `end` cuts the pause short.
  const pause = pauseRun(scope, 300_000, () => true);
  expect(view).toMatchObject({ isPulling: false, isRunning: false });
  await end(runCycle);
  await pause;
});

test("a press does not make the bar sync for as long as the server has asked for patience", async () => {
  const { view, runCycle } = start();
  await runCycle();
  let mayEnd = false;
  const run = admitRun(scope, () => pauseRun(scope, 300_000, () => mayEnd));
  // Has to return while the admitted run is still held, because `mayEnd` turns true only
  // afterwards.
  await runCycle();
  expect(view).toMatchObject({ isPulling: false, isRunning: false });
  mayEnd = true;
  askForPull(scope);
  // Awaited so that the held run does not reach into the next test.
  await run;
});

test.each([
  { returns: "the application", leave: () => mockComeToFront(false), comeBack: () => mockComeToFront(true) },
  { returns: "the network", leave: () => mockConnect(false), comeBack: () => mockConnect(true) },
])("$returns starts a cycle when it comes back, not when it goes", async ({ leave, comeBack }) => {
  const { view, runCycle } = start();
  await runCycle();
  leave();
  expect(view.isRunning).toBe(false);
  comeBack();
  // Can be checked without waiting: the watch reports `isRunning` before its cycle reaches the
  // first `await`.
  expect(view.isRunning).toBe(true);
  await runCycle();
});

test("a gym that was opened without a network starts a cycle when it comes", async () => {
  // Set before `start`, because the watch reads the state once when it begins. No change to
  // "disconnected" is played, so that read is the only sign of the missing network.
  mockIsConnected = false;
  const { view, runCycle } = start();
  await runCycle();
  mockIsConnected = true;
  mockConnect(true);
  expect(view.isRunning).toBe(true);
  await runCycle();
});

test("a run that ends without a word leaves the status that stood before", async () => {
  const { view, runCycle } = start();
  await runCycle();
  // Withdraws the confirmation just as the pull begins, so that the run ends without a further
  // status. `isPulling` must then fall by the watch's own wait for the end, and `settled` keeps
  // its old value.
  const stop = addSyncListener(({ status }) => {
    if (status === "syncing") markBindingUnconfirmed();
  });
  await runCycle();
  stop();
  // Put back for the tests that follow.
  clearBindingUnconfirmed();
  expect(view).toMatchObject({ settled: "up-to-date", isPulling: false, isRunning: false });
});

test("a time zone that a colleague has chosen counts as soon as this phone's copy has it, whatever is asked for next", async () => {
  await holdGymTimeZone(scope.accountId, scope.businessId);
  const { runCycle } = start();
  await desk.api.businessProfile.updateTimezone({ timezone: "Asia/Dubai", confirmDayBoundaryShift: true, requestKey: randomUUID() });
  // Subscribed before the cycle starts, so the change cannot slip by. The new zone was set on the
  // server alone and has to arrive with the pull.
  const isKnown = new Promise<void>((resolve) => subscribeGymTimeZone(() => gymTimeZone() === "Asia/Dubai" && resolve()));
  await runCycle();
  await isKnown;
});

test("another gym's events change nothing here", async () => {
  const { view, runCycle } = start();
  await runCycle();
  // Same account, other gym: the event must be dropped before it touches the view, or the bar
  // would show a lock.
  sendSyncStatus({ scope: { ...scope, businessId: randomUUID() }, status: "access-revoked", lastSyncedAtMs: null });
  expect(view.settled).toBe("up-to-date");
});

test("saves that went with a reset copy are told of until a header has said it", async () => {
  await recordDataResetLoss(scope, 3);
  const tellAgain = async () => {
    watch?.stop();
    const { view, runCycle } = start();
    await runCycle();
    return view.resetLoss;
  };
  // Two watches in a row tell the same 3, so showing a loss does not use it up;
  // `consumeDataResetLoss` does. After that no loss is reported at all, which leaves the field
  // undefined.
  expect([await tellAgain(), await tellAgain()]).toEqual([3, 3]);
  consumeDataResetLoss(scope, scope.accountId);
  expect(await tellAgain()).toBeUndefined();
});

test("a gym that is left with unsent saves keeps them, and sends them when it is opened again", async () => {
  const both = server.signIn("both@tovrek.test");
  const [first, second] = (await both.base.me()).memberships.map(({ business_id }) => ({ accountId: both.accountId, businessId: business_id }));
  if (!first || !second) throw new Error("The account has no second gym.");
  // From here on the client speaks for the other account, and nothing sets it back; a test added
  // below would have to do so.
  mockRoad.staffApi = createStaffApi(server.origin, async () => both.cookie);
  await confirmOnlineSessionAccount(both.accountId);
  // Goes through the shared `watch`, so the gym left behind is stopped and `afterEach` still finds
  // the last one.
  const open = async (gym: Scope) => {
    watch?.stop();
    watch = watchSync(gym, () => undefined);
    await watch.runCycle();
  };
  // Asks the server, not the phone: it counts the members that really arrived.
  const membersCalled = async () => (await both.forGym(first.businessId).members.search({ query: "Waited", status: "active" })).members.length;

  await open(first);
  await enqueueOfflineWrite(first, buildAddMemberEnqueue({ displayName: "Waited Here" }));
  await open(second);
  // With the second gym open, the save still waits under the first and the server has no such
  // member. Opening the first again turns 1 and 0 into 0 and 1.
  expect([await readUnsentOutboxSummary(), await membersCalled()]).toEqual([{ total: 1, scopes: [first] }, 0]);
  await open(first);
  expect([await readUnsentOutboxSummary(), await membersCalled()]).toEqual([{ total: 0, scopes: [] }, 1]);
});
