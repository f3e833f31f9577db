/*
 * Tests finance grants through signed-in clients: the owner gives and revokes, and the receiver's
 * own answer shows the effect. The first test ends where it began, apart from the revoked grant
 * that stays on the list.
 */
import { admin, server } from "@/server/testing/sample-gym";

test("a grant gives its right until it is revoked, once each", async () => {
  const owner = server.signIn("owner@tovrek.test").api;
  const reception = server.signIn("reception@tovrek.test").api;
  // Grants held beforehand are the baseline, so the test does not depend on there being none.
  const before = await reception.financeCapabilities.mine();
  const { eligibleAssignments } = await owner.financeCapabilities.list();
  const assignmentId = eligibleAssignments.find(({ displayName }) => displayName === "Divya Menon")?.assignmentId ?? "";
  const wanted = { assignmentId, capability: "finance.supplier.writeoff", branchId: null } as const;

  const { grant } = await owner.financeCapabilities.grant(wanted);
  expect((await reception.financeCapabilities.mine()).grants).toEqual([...before.grants, { capability: wanted.capability, branchId: null }]);
  // A second grant of the same right to the same assignment and branch is a conflict, not a silent
  // success.
  await expect(owner.financeCapabilities.grant(wanted)).rejects.toMatchObject({
    status: 409,
    data: { error: "active finance capability grant already exists" },
  });

  expect((await owner.financeCapabilities.revoke({ grantId: grant.id })).grant).toMatchObject({ status: "revoked" });
  expect(await reception.financeCapabilities.mine()).toEqual(before);
  // The list runs newest first and keeps revoked grants, so this one is at the top.
  expect((await owner.financeCapabilities.list()).grants[0]).toMatchObject({ id: grant.id, status: "revoked" });
  await expect(owner.financeCapabilities.revoke({ grantId: grant.id })).rejects.toMatchObject({
    status: 409,
    data: { error: "finance capability grant is already revoked" },
  });
  // An assignment's id exists but names no grant, hence 404 and not 409.
  await expect(owner.financeCapabilities.revoke({ grantId: assignmentId })).rejects.toMatchObject({
    status: 404,
    data: { error: "finance capability grant not found" },
  });
});

test("only the owner hands out rights, and holds all of them without grants", async () => {
  const { api } = admin;
  await expect(api.financeCapabilities.list()).rejects.toMatchObject({ status: 403 });
  expect(await server.signIn("owner@tovrek.test").api.financeCapabilities.mine()).toEqual({ role: "owner", ownerImplicit: true, grants: [] });
});
