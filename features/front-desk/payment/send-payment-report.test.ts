/*
 * Runs sendPaymentReport against a test server and real outbox storage, and checks for each case
 * the result, the ids left in the outbox and how many reports the server gained. The mocked gymApi
 * becomes a client that carries the cookie of the person signed in. Cases share `server` and
 * `scope`, and openGym has to set `scope` before reportOf reads the gym's records through it. A
 * row of the table names only what differs from cash, an active member, the reception account and
 * a working server.
 */
import { gymApi } from "@/api/gym-api";
import { createStaffApi } from "@/api/staff-api";
import type { Scope } from "@/data/local/scopes/scope-store";
import { confirmOnlineSessionAccount, wipeScopesOnSignOut } from "@/data/local/scopes/scope-wipes";
import { pullNow } from "@/data/local/sync/sync-engine";
import { markEngineSignedIn, setActiveScope } from "@/data/local/sync/sync-state";
import { localOptimisticId } from "@/data/outbox/local-rows";
import { readOutboxForScope } from "@/data/outbox/outbox-db";
import { resetDatabases } from "@/platform/database/database-testing";
import { branches } from "@/server/records/gyms";
import { members } from "@/server/records/members/member";
import { paymentReports } from "@/server/records/payments/payments";
import { startTestServer, type TestServer } from "@/server/testing/test-server";
import { newPaymentRequestKey } from "./payment-report";
import { type PaymentAttempt, startPaymentAttempt } from "./payment-submission";
import { sendPaymentReport } from "./send-payment-report";

// Jest lifts this above the imports, so the sender gets the same mock as the test. It returns
// undefined until openGym gives it an implementation.
jest.mock("@/api/gym-api", () => ({ gymApi: jest.fn() }));
// The application counts as being in the background, and subscribers never hear of a change.
jest.mock("@/platform/device/application-state", () => ({ isInForeground: () => false, subscribeForeground: () => () => {} }));

let server: TestServer;
let scope: Scope;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());
afterEach(() => wipeScopesOnSignOut());

/** A phone that holds the gym's copy and has the gym open. */
async function openGym(email: string): Promise<void> {
  resetDatabases();
  const desk = server.signIn(email);
  const api = createStaffApi(server.origin, async () => desk.cookie);
  jest.mocked(gymApi).mockImplementation(api.forBusiness);
  scope = { accountId: desk.accountId, businessId: desk.gymId };
  markEngineSignedIn();
  await setActiveScope(scope);
  await confirmOnlineSessionAccount(scope.accountId);
  // Comes last, once the scope is active and its account confirmed: it fills the copy that is
  // asked whether cash may be queued when no answer comes.
  await pullNow(scope, { api: api.forBusiness(scope.businessId).staffSync });
}

type Money = { method?: string; status?: "active" | "archived"; memberId?: string; unclear?: boolean };

/**
 * Takes the first active branch and the first member of the wanted status. A given `memberId`
 * replaces only the id in the input; the summary keeps the name of the member found. `unclear`
 * marks an attempt that may already have been saved.
 */
function reportOf({ method = "cash", status = "active", memberId, unclear }: Money): PaymentAttempt {
  const records = server.records(scope.businessId);
  const [branch] = records.where(branches, { status: "active" });
  const [member] = records.where(members, { status });
  const input = { memberId: memberId ?? member!.id, receivingBranchId: branch!.id, amountMinor: 150050, currency: "INR", method };
  const summary = { memberLabel: member!.displayName, branchName: branch!.name, amountMinor: 150050, currency: "INR", method };
  return startPaymentAttempt(newPaymentRequestKey(), { ...input, reportedMoneyAt: null, reportedExternalReference: null }, summary, unclear);
}

/**
 * What the held cases share: the attempt comes back to be sent again, marked as ambiguous. Each
 * case adds its own kind and failure.
 */
const HELD = { status: "failed", kept: { wasAmbiguous: true } };
const NO_ANSWER = { kind: "no-answer" };

// With a lost answer both counts are 1: the server stored the report, yet the phone queues it too,
// under the same key. A 503 is an answer, so it does not count as "network" and nothing is queued.
// A local member id keeps cash from being sent at all, hence one queued and none on the server.
test.each([
  { rule: "an answer records it", ends: { status: "recorded", answer: { replayed: false } }, onServer: 1 },
  { rule: "cash without an answer waits in the outbox", fault: NO_ANSWER, ends: { status: "queued" }, queued: 1 },
  {
    rule: "cash whose answer was lost waits too, under the key that the server knows",
    fault: { kind: "lost-answer" },
    ends: { status: "queued" },
    queued: 1,
    onServer: 1,
  },
  { rule: "other money without an answer is held", method: "upi", fault: NO_ANSWER, ends: { ...HELD, kind: "network", failure: { kind: "offline-method" } } },
  {
    rule: "cash that the copy does not permit is held",
    email: "both@tovrek.test",
    fault: NO_ANSWER,
    ends: { ...HELD, kind: "network", failure: { kind: "forbidden" } },
  },
  { rule: "cash of a gym that is not open is held", otherGym: true, fault: NO_ANSWER, ends: { ...HELD, kind: "network", failure: { kind: "network" } } },
  { rule: "a failing server has it held, not queued", fault: { kind: "status", status: 503 }, ends: { ...HELD, kind: "server", failure: { kind: "server" } } },
  {
    rule: "a refusal drops it, with the server's reason",
    status: "archived",
    ends: { status: "failed", kept: null, failure: { kind: "archived-member", detail: "This member is archived." } },
  },
  { rule: "a refusal keeps one that may have been saved before", status: "archived", unclear: true, ends: { ...HELD, kind: "archived-member" } },
  {
    rule: "cash of a member that the server does not know yet waits behind that member",
    memberId: localOptimisticId("addMember-1"),
    ends: { status: "queued" },
    queued: 1,
  },
  {
    rule: "other money of such a member is neither sent nor held",
    memberId: localOptimisticId("addMember-1"),
    method: "upi",
    ends: { status: "failed", kept: null, failure: { kind: "member-waits" } },
  },
] as ({ rule: string; email?: string; otherGym?: boolean; fault?: object; ends: object; queued?: number; onServer?: number } & Money)[])(
  "$rule",
  async ({ email = "reception@tovrek.test", otherGym, fault, ends, queued = 0, onServer = 0, ...money }) => {
    await openGym(email);
    // Only the active gym changes; the attempt and the call below keep the first scope, so the
    // report belongs to a gym that is not open.
    if (otherGym) await setActiveScope({ ...scope, businessId: "another gym" });
    const attempt = reportOf(money);
    // The server outlives the single case and may hold reports already, so the gain is compared,
    // not the total.
    const recordedBefore = server.records(scope.businessId).all(paymentReports).length;
    if (fault) await server.trial("faults", { path: "membershipPayments.report", ...fault });
    expect(await sendPaymentReport(scope, attempt)).toMatchObject(ends);
    // Comparing ids rather than a count also proves that the queued report kept the attempt's
    // request key.
    expect((await readOutboxForScope(scope)).map(({ id }) => id)).toEqual(queued ? [attempt.requestKey] : []);
    expect(server.records(scope.businessId).all(paymentReports)).toHaveLength(recordedBefore + onServer);
  },
);
