/*
 * Calls the procedures that are declared GET and offered, as the owner of a sample gym with 120
 * members, and expects an answer from each. `beforeAll` fetches real ids first; a procedure's
 * input is then taken from `inputs` or built from the placeholders in its route.
 */
import { DECLARED_PROCEDURES } from "@/contracts/declared-procedures.fixture";
import { isProcedure, type ProcedureTree } from "@/server/calls/family";
import { families } from "@/server/families";
import { addDays } from "@/server/store/business-dates";
import { type Client, startTestServer, type TestServer } from "@/server/testing/test-server";

let server: TestServer;
let api: Client;
let ids: Record<string, string | undefined>;
let lately: { from: string; to: string };

beforeAll(async () => {
  server = await startTestServer({ members: 120 });
  ({ api } = server.signIn("owner@tovrek.test"));
  const { businessDate } = await api.gymSummary.today();
  lately = { from: addDays(businessDate, -60), to: businessDate };
  const [member] = (await api.members.list({ limit: 1 })).members;
  const memberId = member?.id ?? "";
  // Apart from the first two, an id is undefined when the list it is taken from is empty.
  ids = {
    memberId,
    branchId: member?.homeBranchId ?? "",
    planId: (await api.membershipPlans.list()).plans[0]?.planId,
    noteId: (await api.memberNotes.list({ memberId })).notes[0]?.id,
    measurementId: (await api.bodyMeasurements.list({ memberId })).measurements[0]?.id,
    sessionId: (await api.cashSessions.list()).sessions[0]?.id,
    billId: (await api.supplierFinance.bills.list()).bills[0]?.id,
    reportId: (await api.membershipPayments.queue()).reports[0]?.id,
  };
});
afterAll(() => server.close());

/**
 * Functions, because `ids` and `lately` have no value until `beforeAll` has run. An entry here
 * replaces what the route would give.
 */
const inputs: Record<string, () => object> = {
  "accessGrants.entitlement": () => ({ memberId: ids.memberId, branchId: ids.branchId }),
  "attendanceVisits.dayList": () => ({ branchId: ids.branchId }),
  "attendanceVisits.homeBranchNotices": () => ({ branchId: ids.branchId }),
  "membershipPayments.endpoints.available": () => ({ reportId: ids.reportId }),
  "membershipPeriods.preview": () => ({ memberId: ids.memberId, planKind: "monthly" }),
  "supplierFinance.summary": () => lately,
  "financeReports.summary": () => lately,
  "financeReports.collectedByDay": () => lately,
  "financeReports.collectedByPlan": () => lately,
  "financeReports.spendingSummary": () => lately,
};

const isOffered = (path: string) => {
  const [key, ...rest] = path.split(".");
  const procedures = families.find((family) => family.key === key)?.procedures;
  // The way leads only through groups: a procedure with names still left after it yields
  // undefined, and so the path isn't offered.
  return isProcedure(rest.reduce<ProcedureTree | undefined>((node, name) => (isProcedure(node) ? undefined : node?.[name]), procedures));
};

// The client checks each answer against its declaration.
test.each(DECLARED_PROCEDURES.filter(([path, method]) => method === "GET" && isOffered(path)))("the sample gym answers %s", async (path, _method, route) => {
  // A route with {memberId} in it gives an object with `memberId` and its id; one without
  // placeholders gives an empty object.
  const named = [...route.matchAll(/\{(\w+)\}/g)].map(([, name = ""]) => [name, ids[name]]);
  // "supplierFinance.bills.list" becomes `api.supplierFinance.bills.list`.
  const call = path.split(".").reduce<unknown>((node, key) => (node as Record<string, unknown>)[key], api) as (input: object) => Promise<unknown>;
  await expect(call(inputs[path]?.() ?? Object.fromEntries(named))).resolves.toBeDefined();
});
