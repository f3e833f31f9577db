/*
 * Checks which offline saves the phone's permission copy allows. Each case writes a permission
 * record into a fresh database, reads it back through readOfflineWriteAccess and asks
 * checkOfflineWriteAllowed about four kinds of save at three places. The answers are folded into
 * short strings such as "yes no yes", so one object shows the whole table of a rule. The kind
 * addMember is left out, as it needs no right.
 */
import { asPullStore, openStaffDb, type PullStore } from "@/data/local/staff-db";
import type { OutboxKind } from "@/data/outbox/kinds/offline-kinds";
import { resetDatabases } from "@/platform/database/database-testing";
import { checkOfflineWriteAllowed, readLocalAssignmentId, readOfflineWriteAccess } from "./offline-save-rights";

let store: PullStore;

// Every test starts with empty tables; a record left by another would change which one is taken as
// the user's own.
beforeEach(async () => {
  resetDatabases();
  store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
});

const keep = (id: string, permissions: unknown) => store.exec("INSERT INTO my_permissions VALUES (?, ?)", [id, JSON.stringify(permissions)]);
/**
 * The branch is unknown on purpose, so that a case can also build a malformed grant.
 */
const grant = (capability: string, branchId: unknown) => ({ capability, branchId });
const RETROSPECTIVE = "attendance.retrospective";
const REPORT = "finance.payment.report_pending";

/** Which saves the phone allows, each at branch A, at branch B and without a branch. */
async function allowed(): Promise<Record<string, string>> {
  const access = await readOfflineWriteAccess(store);
  const answers = (kind: OutboxKind) => ["A", "B", undefined].map((branchId) => (checkOfflineWriteAllowed(access, kind, branchId).ok ? "yes" : "no")).join(" ");
  return Object.fromEntries((["checkIn", "missedVisit", "checkOut", "cashReport"] as const).map((kind) => [kind, answers(kind)]));
}

const EVERYWHERE = "yes yes yes";
const NOWHERE = "no no no";
/**
 * The last answer is yes because a save without a branch passes as soon as the right is held
 * anywhere.
 */
const AT_A = "yes no yes";

test.each([
  {
    rule: "the owner needs no grants",
    permissions: { role: "owner", finance: { role: "owner", ownerImplicit: false, grants: [] } },
    may: { checkIn: EVERYWHERE, missedVisit: EVERYWHERE, checkOut: EVERYWHERE, cashReport: EVERYWHERE },
  },
  {
    rule: "an admin without grants may check in",
    permissions: { role: "admin", finance: { role: "admin", grants: [] } },
    may: { checkIn: EVERYWHERE, missedVisit: NOWHERE, checkOut: NOWHERE, cashReport: NOWHERE },
  },
  {
    rule: "grants hold at their branch, or everywhere",
    permissions: {
      role: "reception",
      staffCapabilities: [grant(RETROSPECTIVE, "A"), grant("attendance.check_out", null)],
      finance: { role: "reception", grants: [grant(REPORT, "A")] },
    },
    may: { checkIn: EVERYWHERE, missedVisit: AT_A, checkOut: EVERYWHERE, cashReport: AT_A },
  },
  {
    rule: "a grant of another form is none, and a record without finances lets reports pass",
    permissions: { role: "reception", staffCapabilities: [grant(RETROSPECTIVE, 7), "all"] },
    may: { checkIn: EVERYWHERE, missedVisit: NOWHERE, checkOut: NOWHERE, cashReport: EVERYWHERE },
  },
  {
    rule: "other roles do not work at the desk",
    permissions: { role: "trainer", staffCapabilities: [grant(RETROSPECTIVE, null)] },
    may: { checkIn: NOWHERE, missedVisit: NOWHERE, checkOut: NOWHERE, cashReport: EVERYWHERE },
  },
])("$rule", async ({ permissions, may }) => {
  // No current assignment is stored, so the greatest id in the table is used, which is this very
  // record.
  await keep("assignment", permissions);
  expect(await allowed()).toEqual(may);
});

test("a missing permission record blocks nothing", async () => {
  const all = { checkIn: EVERYWHERE, missedVisit: EVERYWHERE, checkOut: EVERYWHERE, cashReport: EVERYWHERE };
  // The table is still empty here.
  expect(await allowed()).toEqual(all);
  // Two records, neither of them of the current assignment.
  await keep("one", { role: "trainer" });
  // The second record matters: a single one would be taken as the user's own whatever its id, and
  // a trainer may not check in.
  await keep("two", { role: "trainer" });
  await store.exec("INSERT INTO sync_state VALUES ('current_assignment_id', 'three')");
  expect(await allowed()).toEqual(all);
  // The stored assignment is reported even though no record belongs to it.
  expect(await readLocalAssignmentId(store)).toBe("three");
});
