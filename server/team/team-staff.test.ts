/*
 * Tests the teamStaff calls through a running server. Every test starts a server of its own, so a
 * move, an ended assignment or a changed clock does not reach the next test. The team helper signs
 * the owner in and finds branches and people by name. Expectations are mostly worked out from the
 * roster as it was before the call, so they hold when the sample grants change.
 */
import { randomUUID } from "node:crypto";
import { branches } from "@/server/records/gyms";
import { staffInvitations } from "@/server/records/team/staff-invitations";
import { startTestServer, type TestServer } from "@/server/testing/test-server";

let server: TestServer;
beforeEach(async () => {
  server = await startTestServer();
});
afterEach(() => server.close());

/** The owner's calls, the branches by name and the people by address. */
async function team() {
  const { api: owner, gymId } = server.signIn("owner@tovrek.test");
  const records = server.records(gymId);
  const branchId = (name: string) => records.all(branches).find((branch) => branch.name === name)?.id ?? "";
  // Asks for the roster anew each time, so an entry read before a call can be compared with one
  // read after it. The 90 day test relies on the words of this error.
  const entry = async (displayName: string) => {
    const found = (await owner.teamStaff.list()).assignments.find((assignment) => assignment.displayName === displayName);
    if (!found) throw new Error(`${displayName} is not in the roster.`);
    return found;
  };
  return { owner, records, branchId, entry, main: branchId("Marine Drive"), second: branchId("Fort Kochi"), closed: branchId("Old Market Road") };
}

/**
 * How a refusal reaches the client: the reason stands in data.error. Used with toMatchObject,
 * which lets the error have further fields.
 */
const because = (status: number, error: string) => ({ status, data: { error } });

test("a move takes the grants of the old home branch along, once", async () => {
  const { owner, entry, main, second } = await team();
  // Read before the grant below is added, so financeGrants holds the state that the move is
  // measured against.
  const { assignmentId, financeGrants } = await entry("Divya Menon");
  // Held at both branches: nothing new is needed there.
  await owner.financeCapabilities.grant({ assignmentId, capability: "finance.claim.submit_self", branchId: second });
  const move = { assignmentId, toBranchId: second, expectedFromBranchId: main, requestKey: randomUUID(), reason: "Closer to home" };
  const moved = await owner.teamStaff.moveBranch(move);
  const atMain = financeGrants.filter(({ branchId }) => branchId === main);
  expect(moved.financeGrantsMoved.map(({ grantId }) => grantId).sort()).toEqual(atMain.map(({ id }) => id).sort());
  // Exactly one grant has no successor: the one that was already held at the second branch. The
  // array must match in length too, so a second such entry would fail.
  expect(moved.financeGrantsMoved.filter(({ newGrantId }) => newGrantId === null)).toMatchObject([{ capability: "finance.claim.submit_self" }]);

  const after = await entry("Divya Menon");
  expect(after.homeBranchId).toBe(second);
  expect([...after.staffCapabilities, ...after.financeGrants].filter(({ branchId }) => branchId === main)).toEqual([]);
  // As many as were at the old branch: with three there, two are made anew and the third was given
  // above. One more would mean that the shared right was doubled.
  expect(after.financeGrants.filter(({ branchId }) => branchId === second)).toHaveLength(atMain.length);
  // Grants for all branches keep even their ids and dates.
  expect(after.financeGrants.filter(({ branchId }) => branchId === null)).toEqual(financeGrants.filter(({ branchId }) => branchId === null));
  // The same request key gives the first answer again. Without the key this second call would be
  // refused, as the person is already at that branch.
  expect(await owner.teamStaff.moveBranch(move)).toEqual({ ...moved, replayed: true });
});

test("a refused move names its reason and changes nothing", async () => {
  const { owner, entry, main, second, closed } = await team();
  const before = await entry("Divya Menon");
  const former = await entry("Sunil Das");
  // A move that would succeed as it stands; each case spoils it through its change. The key is new
  // each time, so no call is taken for a repeat.
  const move = (change: { assignmentId?: string; toBranchId?: string; expectedFromBranchId?: string | null }) =>
    owner.teamStaff.moveBranch({ assignmentId: before.assignmentId, toBranchId: second, requestKey: randomUUID(), reason: "Try", ...change });
  // The fifth case breaks two rules and so fixes their order: being at the branch already is told
  // before the outdated expectation. The last one sends null, which is compared with the home
  // branch, whereas a field left out is not.
  const cases = [
    [move({ assignmentId: randomUUID() }), because(404, "staff assignment not found")],
    [move({ assignmentId: former.assignmentId }), because(409, "staff assignment has ended")],
    [move({ toBranchId: randomUUID() }), because(404, "branch not found")],
    [move({ toBranchId: closed }), because(409, "target branch is deactivated")],
    [move({ toBranchId: main, expectedFromBranchId: second }), because(409, "staff member is already at this branch")],
    [move({ expectedFromBranchId: null }), because(409, "staff branch move changed; reload the staff member")],
  ] as const;
  for (const [call, refusal] of cases) await expect(call).rejects.toMatchObject(refusal);
  expect(await entry("Divya Menon")).toEqual(before);
});

test("an ended assignment gives no access from then on and stays in the roster for 90 days", async () => {
  const { owner, entry } = await team();
  // Signs in before the assignment ends, because a session that is already open has to lose its
  // access too.
  const admin = server.signIn("admin@tovrek.test");
  const { assignmentId } = await entry("Arjun Rao");
  await owner.teamStaff.endAssignment({ assignmentId });
  await expect(admin.api.financeCapabilities.mine()).rejects.toMatchObject({ status: 403 });
  // The account itself can still call; it just belongs to no gym any more.
  expect((await admin.base.me()).memberships).toEqual([]);
  expect(await entry("Arjun Rao")).toMatchObject({ status: "ended", endReason: null });
  await expect(owner.teamStaff.endAssignment({ assignmentId })).rejects.toMatchObject(because(409, "assignment already ended"));

  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
  // Moves the server's clock, not the test's. One day on either side of the 90 is tried.
  server.service.clock.set(inDays(89));
  expect(await entry("Arjun Rao")).toMatchObject({ status: "ended" });
  server.service.clock.set(inDays(91));
  await expect(entry("Arjun Rao")).rejects.toThrow("not in the roster");
});

test("nobody leaves with open cash work, and the owner never", async () => {
  const { owner, entry } = await team();
  const end = async (name: string) => owner.teamStaff.endAssignment({ assignmentId: (await entry(name)).assignmentId });
  await expect(end("Meera Nair")).rejects.toMatchObject(because(409, "owner assignment cannot end"));
  // The sample gym's open drawer.
  await expect(end("Divya Menon")).rejects.toMatchObject(because(409, "assignment_has_open_cash_session"));
  const session = (await owner.cashSessions.list()).sessions.find(({ state }) => state === "open");
  const incomingAssignmentId = (await entry("Arjun Rao")).assignmentId;
  // Arjun is the incoming side here: whoever is merely due to take a drawer over cannot leave
  // either.
  await owner.cashSessions.handoverStart({ sessionId: session?.id ?? "", outgoingAssignmentId: null, incomingAssignmentId, requestKey: randomUUID() });
  await expect(end("Arjun Rao")).rejects.toMatchObject(because(409, "assignment_has_pending_handover"));
});

test("invitations are listed while they wait", async () => {
  const { owner, records } = await team();
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
  // The inviter is a made up id, which the call never looks up or shows.
  const invite = (email: string, expiresAt: string, acceptedAt: string | null) =>
    records.put(staffInvitations, {
      id: randomUUID(),
      email,
      role: "reception",
      invitedByAssignmentId: randomUUID(),
      createdAt: inDays(-8),
      expiresAt,
      acceptedAt,
    });
  server.service.store.write(() => {
    invite("lapsed@tovrek.test", inDays(-1), null);
    // Not yet expired, so its acceptance is what keeps it off the list.
    invite("accepted@tovrek.test", inDays(1), inDays(-2));
    invite("waiting@tovrek.test", inDays(1), null);
  });
  // The call turns the stored order round, so the invitation written last comes before the sample
  // gym's own.
  expect((await owner.teamStaff.pendingInvitations()).invitations.map(({ email }) => email)).toEqual(["waiting@tovrek.test", "anitha.kurian@example.com"]);
  await expect(server.signIn("admin@tovrek.test").api.teamStaff.pendingInvitations()).rejects.toMatchObject({ status: 403 });
});
