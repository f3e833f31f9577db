/*
 * Checks the rules for branches, the gym's profile, check-in modes and the granting of rights,
 * through the same calls that clients use. Most tests work on the shared sample gym and leave
 * their changes behind, such as a new branch name and time zone, so they look things up by id or
 * read them afresh. Only the test of the last active branch sets up a gym of its own. Refusals are
 * compared by status and message, as callers may depend on both.
 */
import { randomUUID } from "node:crypto";
import { admin, gym, owner, reception, server } from "@/server/testing/sample-gym";

/**
 * What a refused call has to match; other fields of the error are ignored.
 */
const refusal = (status: number, error: string) => ({ status, data: { error } });
/**
 * A new key for each call, so that it is not taken for a repetition of an earlier one.
 */
const key = () => ({ requestKey: randomUUID() });

// All obstacles are set up at the start and cleared one by one, so the test also fixes the order
// in which they are named: open cash session, active members, staff grants.
test("a branch closes when nothing is left there, and says what is", async () => {
  const { api } = owner;
  // The spaces around the name are cut off.
  const { branch } = await api.branches.create({ name: " Harbour Road " });
  expect(branch).toMatchObject({ name: "Harbour Road", status: "active", activeMemberCount: 0 });
  const branchId = branch.id;
  const refused = (error: string) => expect(api.branches.deactivate({ branchId })).rejects.toMatchObject(refusal(409, error));

  gym.member({ homeBranchId: branchId });
  // An archived member does not keep the branch from closing, which the end of this test relies
  // on.
  const { id: archivedId } = gym.member({ homeBranchId: branchId, status: "archived" });
  const { grant } = await api.staffCapabilities.grant({ assignmentId: admin.assignmentId, capability: "attendance.correct", branchId });
  const { session } = await api.cashSessions.open({ branchId, currency: "INR", opening: { kind: "unspecified" }, ...key() });
  await refused("branch_has_open_cash_session");
  // A closing count that is completed closes the session; the drawer was empty, so 0 is counted.
  const { count } = await api.cashSessions.countStart({ sessionId: session.id, purpose: "closing", ...key() });
  await api.cashSessions.countComplete({ countId: count.id, countedAmountMinor: 0 });
  await refused("branch_has_active_members");
  // Clears the active member only. The archived one is not taken along, as its restoring shows
  // below.
  await api.branches.moveMembers({ branchId, targetBranchId: gym.branchId });
  await refused("branch_has_active_staff_grants");
  await api.staffCapabilities.revoke({ grantId: grant.id });
  await expect(api.branches.deactivate({ branchId })).resolves.toMatchObject({ branch: { status: "deactivated", deactivatedAt: expect.any(String) } });
  await refused("branch already deactivated");
  // Its home branch is closed by now, so the member comes back without one.
  await expect(api.members.restore({ memberId: archivedId })).resolves.toMatchObject({ status: "active", homeBranchId: null });

  // `list` has the active branches only, while `history` keeps the closed ones too.
  expect((await api.branches.list()).map(({ id }) => id)).not.toContain(branchId);
  const history = await api.branches.history();
  expect(history).toContainEqual({ id: branchId, name: "Harbour Road", status: "deactivated" });
  // Attendance opens on the first.
  expect(history.findIndex(({ status }) => status === "deactivated")).toBe((await api.branches.list()).length);
  // Members can't be moved to a closed branch, which would leave them in a place that nobody runs.
  await expect(api.branches.moveMembers({ branchId: gym.branchId, targetBranchId: branchId })).rejects.toMatchObject(
    refusal(409, "target branch is deactivated"),
  );
  // Opening it again clears the time of closing.
  await expect(api.branches.reactivate({ branchId })).resolves.toMatchObject({ branch: { status: "active", deactivatedAt: null } });
});

// A fresh account is needed, since the sample gym has more than one branch. Onboarding creates a
// gym with a single one.
test("the last active branch stays open", async () => {
  const { api, forGym } = server.signIn("new@tovrek.test");
  const { businessId, branchId } = await api.onboardingOwner({
    fullName: "Nila Das",
    businessName: "Rope",
    city: "Oslo",
    timezone: "Europe/Oslo",
    currency: "NOK",
  });
  await expect(forGym(businessId).branches.deactivate({ branchId })).rejects.toMatchObject(refusal(409, "last_active_branch"));
});

test("branches have names of their own and are the owner's to change", async () => {
  const { api } = owner;
  // Another branch of the same gym, whose name is therefore taken.
  const first = (await api.branches.list()).find(({ id }) => id !== gym.branchId);
  const taken = refusal(409, "branch name already exists");
  // Upper and lower case make no difference to whether a name is taken.
  await expect(api.branches.create({ name: first?.name.toUpperCase() ?? "" })).rejects.toMatchObject(taken);
  await expect(api.branches.rename({ branchId: gym.branchId, name: first?.name ?? "" })).rejects.toMatchObject(taken);
  // An id in capitals finds the branch as well, and the answer has it in its usual form.
  await expect(api.branches.rename({ branchId: gym.branchId.toUpperCase(), name: "Seaside" })).resolves.toMatchObject({
    branch: { id: gym.branchId, name: "Seaside" },
  });
  await expect(api.branches.moveMembers({ branchId: gym.branchId, targetBranchId: gym.branchId })).rejects.toMatchObject(
    refusal(409, "choose a different branch"),
  );
  // The admin is refused for lack of the right, not for the name, which is free.
  await expect(admin.api.branches.create({ name: "Annex" })).rejects.toMatchObject({ status: 403 });
});

// A request key makes a repetition harmless: the same key with the same content gives the first
// answer again, marked as replayed. With other content it is a conflict.
test("the gym's name and zone are changed once under a key, for everybody", async () => {
  const { api, base } = owner;
  const rename = { name: "Harbour Club", ...key() };
  await expect(api.businessProfile.updateName(rename)).resolves.toEqual({ name: "Harbour Club", replayed: false });
  await expect(api.businessProfile.updateName(rename)).resolves.toEqual({ name: "Harbour Club", replayed: true });
  await expect(api.businessProfile.updateName({ ...rename, name: "Other" })).rejects.toMatchObject({ status: 409 });
  // The list of a person's gyms, which is read outside the gym itself, shows the new name too.
  expect((await base.me()).memberships).toContainEqual(expect.objectContaining({ business_name: "Harbour Club" }));

  const move = { confirmDayBoundaryShift: true, timezone: "America/Phoenix" } as const;
  // Neither an unknown place nor a bare offset from UTC is accepted as a time zone.
  for (const timezone of ["Mars/Olympus", "+05:30"])
    await expect(api.businessProfile.updateTimezone({ ...move, timezone, ...key() })).rejects.toMatchObject({ status: 400 });
  await api.businessProfile.updateTimezone({ ...move, ...key() });
  // The reception may see the zone and who changed it last, but not change it.
  await expect(reception.api.businessProfile.get()).resolves.toMatchObject({
    timezone: "America/Phoenix",
    canEditTimezone: false,
    timezoneLastChanged: { oldTimezone: "Asia/Kolkata", changedByDisplayName: "Meera Nair" },
  });
});

// The admin manages one branch only, so the same person serves for the permitted and the forbidden
// case.
test("a check-in mode is changed by whoever saw the last change, at one branch or at all of them", async () => {
  const { api } = owner;
  const { branches: before } = await admin.api.branchCheckinSettings.list();
  const [managed, other] = [before.find(({ canManage }) => canManage), before.find(({ canManage }) => !canManage)];
  // `expectedChangeId` is null because the mode of this branch was not changed before.
  const automatic = { branchId: managed?.branchId ?? "", mode: "automatic", expectedChangeId: null } as const;
  const { setting } = await admin.api.branchCheckinSettings.set({ ...automatic, ...key() });
  expect(setting).toMatchObject({ mode: "automatic", changedByDisplayName: "Arjun Rao", currentChangeId: expect.any(String) });
  // The key is new, so this is no repetition. It fails because the first call gave the branch a
  // change id, and null is out of date.
  await expect(admin.api.branchCheckinSettings.set({ ...automatic, ...key() })).rejects.toMatchObject({ status: 409 });
  await expect(admin.api.branchCheckinSettings.set({ ...automatic, branchId: other?.branchId ?? "", ...key() })).rejects.toMatchObject({ status: 403 });

  // Read again after the admin's change, so that the ids are current.
  const { branches: now } = await api.branchCheckinSettings.list();
  const read = now.map(({ branchId, currentChangeId }) => ({ branchId, expectedChangeId: currentChangeId }));
  // Both calls below share this key although their lists of branches differ. The second one
  // succeeds, so a refused call does not use up its key.
  const all = { mode: "automatic", ...key() } as const;
  // One branch is left out, so the list no longer matches the active ones and nothing is applied.
  await expect(api.branchCheckinSettings.applyAll({ ...all, branches: read.slice(1) })).rejects.toMatchObject({ status: 409 });
  await expect(api.branchCheckinSettings.applyAll({ ...all, branches: read })).resolves.toMatchObject({ applied: now.length });
});

// Each case fails for a reason of its own: the tier of the staff member, the owner as the
// receiver, or a grant that exists already. `rule` completes the name of the test.
test.each([
  {
    rule: "a right that the role may not hold",
    email: "reception@tovrek.test",
    capability: "branch.checkin_settings.manage",
    error: "this staff tier cannot hold the requested capability",
  },
  {
    rule: "a right of the owner, who has all",
    email: "owner@tovrek.test",
    capability: "attendance.correct",
    error: "active non-owner staff assignment not found",
  },
  {
    rule: "a right that is held already",
    email: "admin@tovrek.test",
    capability: "attendance.check_out",
    error: "active staff capability grant already exists",
  },
] as const)("the owner does not grant $rule", async ({ email, capability, error }) => {
  // Signing in serves only to learn the assignment id of that person; it is the owner who grants.
  const { assignmentId } = server.signIn(email);
  await expect(owner.api.staffCapabilities.grant({ assignmentId, capability, branchId: null })).rejects.toMatchObject({ data: { error } });
});
