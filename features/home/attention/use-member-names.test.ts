/*
 * Runs readMemberNames on a real staff database with two members added on the phone, one still
 * waiting and one sent. It shows that a local id leads to a name in both cases.
 */
import { asPullStore, openStaffDb } from "@/data/local/staff-db";
import { applyPullPage } from "@/data/local/sync/pull-apply";
import { pulledPage } from "@/data/local/sync/pull-page.fixture";
import { buildAddMemberEnqueue } from "@/data/outbox/kinds/add-member";
import { localOptimisticId } from "@/data/outbox/local-rows";
import { enqueueOutbox, markOutboxDone } from "@/data/outbox/outbox";
import { optimisticIdsFor } from "@/data/outbox/outbox-item";
import { resetDatabases } from "@/platform/database/database-testing";
import { readMemberNames } from "./use-member-names";

test("a save's member has a name before and after they were sent themselves", async () => {
  resetDatabases();
  const store = asPullStore(await openStaffDb("staff", "gym", { keyHex: "ab".repeat(32) }));
  for (const [key, displayName] of Object.entries({ waiting: "Ravi", sent: "Asha" })) await enqueueOutbox(store, buildAddMemberEnqueue({ key, displayName }));
  // The server reference kept on the outbox row is what the query later joins to the pulled
  // member, so "sent" can still be asked for by its local id.
  await markOutboxDone(store, "sent", { serverRef: "on-server", rows: optimisticIdsFor("addMember", "sent", {}) });
  const members = [{ id: "on-server", memberNumber: "0041", displayName: "Asha", status: "active" }];
  await applyPullPage(store, pulledPage({ changes: { members } }));
  const [waiting, sent] = [localOptimisticId("waiting"), localOptimisticId("sent")];
  // Ravi has no number yet, so no separator follows his name. An unknown id gets no entry.
  expect(Object.fromEntries(await readMemberNames(store, [waiting, sent, "on-server", "gone"]))).toEqual({
    [waiting]: "Ravi",
    [sent]: "Asha · 0041",
    "on-server": "Asha · 0041",
  });
});
