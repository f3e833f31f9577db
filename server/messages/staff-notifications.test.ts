/*
 * Checks the staff inbox through the API of a sample gym: its paging, the read marks that owner
 * and admin share, and what an admin sees of payments. The tests build on one another in this
 * order: the second leaves the inbox read, so the third can expect exactly one unread notification
 * after its own report.
 */
import { randomUUID } from "node:crypto";
import { admin, gym, owner, reception, server } from "@/server/testing/sample-gym";

test("pages run from the newest to the oldest and hold each notification once", async () => {
  const ids: string[] = [];
  const times: string[] = [];
  const kinds = new Set<string>();
  let cursor: string | undefined;
  do {
    // With a page of 7, more than 20 notifications need at least three pages, so the cursor is put
    // to use more than once.
    const page = await owner.api.staffNotifications.list({ limit: 7, cursor });
    for (const { id, kind, createdAt } of page.notifications) {
      ids.push(id);
      times.push(createdAt);
      kinds.add(kind);
    }
    cursor = page.nextCursor ?? undefined;
  } while (cursor);
  expect(ids.length).toBeGreaterThan(20);
  expect(new Set(ids).size).toBe(ids.length);
  // Equal times pass this check in either order; that nothing repeats is shown by the ids above.
  expect(times).toEqual(times.toSorted().toReversed());
  expect([...kinds].sort()).toEqual(["payment_confirmed", "payment_reported", "payment_resolved", "staff_joined", "support_answered"]);
});

test("a read mark belongs to the gym", async () => {
  const { notifications, unread } = await owner.api.staffNotifications.list({});
  const [first] = notifications;
  expect(unread).toBeGreaterThan(1);
  // The admin marks what the owner has read already. That still answers ok, and the count below
  // falls by one, not by two.
  for (const { api } of [owner, admin]) expect(await api.staffNotifications.markRead({ notificationId: first?.id ?? "" })).toEqual({ ok: true });
  expect(await admin.api.staffNotifications.unread()).toEqual({ unread: unread - 1 });
  expect(await admin.api.staffNotifications.markAllRead()).toEqual({ marked: unread - 1 });
  expect(await owner.api.staffNotifications.markAllRead()).toEqual({ marked: 0 });
  await expect(reception.api.staffNotifications.unread()).rejects.toMatchObject({ status: 403 });
});

test("an admin reads of payments only at branches where a right over them is held", async () => {
  const manager = server.signIn("manager@tovrek.test");
  const { id: memberId } = gym.member();
  const money = { amountMinor: 90_000, currency: "INR", method: "cash", reportedMoneyAt: null, reportedExternalReference: null } as const;
  await owner.api.membershipPayments.report({ ...money, memberId, receivingBranchId: gym.branchId, requestKey: randomUUID() });
  const newest = async () => (await manager.api.staffNotifications.list({})).notifications[0]?.title;
  expect(await newest()).not.toContain("₹900.00");
  // Marking covers just what the manager can see. The payment's notification stays unread, as the
  // owner's count shows.
  expect(await manager.api.staffNotifications.markAllRead()).toEqual({ marked: 0 });
  expect(await owner.api.staffNotifications.unread()).toEqual({ unread: 1 });
  gym.grant(manager, "finance.payment.confirm", gym.branchId);
  // The grant alone brings up the notification that was there before. 90,000 minor units are
  // ₹900.00.
  expect(await newest()).toContain("₹900.00");
});
