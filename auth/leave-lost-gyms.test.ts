/*
 * Runs the account check against a test server for an account whose access to one gym ends, and
 * follows what happens to that gym's local database. Both gyms are opened first, so that each has
 * a copy, and one save is queued in the gym that will be lost. The same call is then made before
 * and after the access ends: the first must change nothing, the second must remove one copy and
 * leave its unsent save on record as a loss.
 */
import { createStaffApi } from "@/api/staff-api";
import type { Scope } from "@/data/local/scopes/scope-store";
import { confirmOnlineSessionAccount } from "@/data/local/scopes/scope-wipes";
import { pullNow } from "@/data/local/sync/sync-engine";
import { accessRevokedLosses, markEngineSignedIn, setActiveScope } from "@/data/local/sync/sync-state";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { enqueueOfflineWrite, readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { listDriverDbFiles } from "@/platform/database/database";
import { startTestServer, type TestServer } from "@/server/testing/test-server";
import { leaveLostGyms, whenLostGymsLeft } from "./leave-lost-gyms";

const mockRoad: { staffApi: ReturnType<typeof createStaffApi> | null } = { staffApi: null };
jest.mock("@/api/staff-api", () => ({
  ...jest.requireActual("@/api/staff-api"),
  // A getter reads the client at each use. Jest runs this factory ahead of the test body, when no
  // server address exists yet, so a plain property would keep null.
  get staffApi() {
    return mockRoad.staffApi;
  },
}));

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

test("a gym that the account has lost goes with its copy, though another one is open, and its unsent saves are on record", async () => {
  const staff = server.signIn("both@tovrek.test");
  mockRoad.staffApi = createStaffApi(server.origin, async () => staff.cookie);
  const gyms: Scope[] = (await staff.base.me()).memberships.map(({ business_id }) => ({ accountId: staff.accountId, businessId: business_id }));
  await confirmOnlineSessionAccount(staff.accountId);
  const open = async (gym: Scope) => {
    markEngineSignedIn(gym);
    await setActiveScope(gym);
    await pullNow(gym);
  };
  const lost = gyms.find(({ businessId }) => businessId === staff.gymId)!;
  const kept = gyms.find((gym) => gym !== lost)!;
  // The lost gym is opened first and the other one after it, so it is no longer the active scope
  // when its access ends.
  await open(lost);
  await enqueueOfflineWrite(lost, buildAddMemberEnqueue({ displayName: "Never Sent" }));
  await open(kept);
  expect(await listDriverDbFiles()).toHaveLength(2);

  // The memberships still name both gyms, so nothing counts as lost and no copy is touched.
  await leaveLostGyms(await staff.base.me());
  expect(await listDriverDbFiles()).toHaveLength(2);

  await server.trial("access", { email: "both@tovrek.test", ended: true });
  await leaveLostGyms(await staff.base.me());
  // The call above stops waiting after three seconds at the latest; this waits for the refusals
  // themselves, so the count below does not depend on speed.
  await whenLostGymsLeft();
  expect(await listDriverDbFiles()).toHaveLength(1);
  expect(await readUnsentOutboxSummary()).toEqual({ total: 0, scopes: [] });
  expect(accessRevokedLosses.scopesOf(staff.accountId)).toEqual([lost]);
  expect(accessRevokedLosses.of(lost)).toBe(1);
});
