/*
 * Queues two new members with a check-in for each, sends one member, pulls the server's page and
 * then reads the names. It covers the way from a queued save to the name on its card, through the
 * real outbox and database.
 */
import { asPullStore, openStaffDb } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { buildCheckInEnqueue } from "@/data/outbox/kinds/check-in";
import { localOptimisticId } from "@/data/outbox/local-rows";
import { enqueueOutbox, listOutbox, markOutboxDone } from "@/data/outbox/outbox";
import { optimisticIdsFor } from "@/data/outbox/outbox-item";
import { resetDatabases } from "@/platform/database/database-testing";
import { readNames } from "./use-names-of-saves";

test("the member of a save has a name before and after they were sent themselves, and its branch has one", async () => {
  resetDatabases();
  const store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
  for (const [key, displayName] of Object.entries({ waiting: "Ravi", sent: "Asha" })) {
    await enqueueOutbox(store, buildAddMemberEnqueue({ key, displayName }));
    // The visit refers to the member by the local id, the only one there is before sending.
    const visit = { memberId: localOptimisticId(key), branchId: "main", expectedAssignmentId: "desk", occurredAt: "2031-05-01T09:00:00.000Z" };
    await enqueueOutbox(store, buildCheckInEnqueue({ key: `visit of ${key}`, ...visit }));
  }
  await markOutboxDone(store, "sent", { serverRef: "on-server", rows: optimisticIdsFor("addMember", "sent", {}) });
  const members = [{ id: "on-server", memberNumber: "0041", displayName: "Asha", status: "active" }];
  await applyPullPage(store, pulledPage({ changes: { members, branches: [{ id: "main", name: "Marine Drive" }] } }));
  // Read from the outbox again after the send, because readNames looks in the members table alone:
  // the sent member is found only if the check-in now holds the server's id.
  const visits = (await listOutbox(store)).filter(({ kind }) => kind === "checkIn");
  const names = await readNames(store, [...visits.map(({ payload }) => String(payload.memberId)), "gone"]);
  // Sorted, as the query promises no order. The branch comes without being asked for.
  expect([...names.values()].toSorted()).toEqual(["Asha · 0041", "Marine Drive", "Ravi"]);
});
