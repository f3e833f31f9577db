/*
 * Tests the cash session calls through signed-in clients, against one sample gym that all tests
 * here share. Each test opens its drawer at a new branch, so the movements of other tests do not
 * touch its amounts; only the list of sessions reaches across them. The helpers act as the owner,
 * and other clients come in where a right or a second person matters. Amounts are in minor units,
 * and most expected values are worked out from the opening of 100,000.
 */
import { randomUUID } from "node:crypto";
import { cashMovements, cashSessions } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { admin, gym, reception, server } from "@/server/testing/sample-gym";
import type { Client } from "@/server/testing/test-server";

/**
 * A key used again is answered from memory or refused, so each call gets a fresh one and a
 * repeated call is judged anew.
 */
const key = () => ({ requestKey: randomUUID() });

/** A drawer of a branch of its own, opened by the owner with 1,000.00 in it. */
async function openDrawer() {
  const owner = server.signIn("owner@tovrek.test").api;
  const branchId = newBranch();
  const { session } = await owner.cashSessions.open({
    branchId,
    currency: "INR",
    opening: { kind: "counted", amountMinor: 100_000, source: "Safe count" },
    ...key(),
  });
  const { assignments } = await owner.cashSessions.staff();
  // Gives the first assignment with that role, or an empty string if the list has none, as with
  // the trainer further down.
  const staff = (role: string) => assignments.find((assignment) => assignment.role === role)?.assignmentId ?? "";
  // Writes as the owner and uses the kind as the description. The two return kinds name the
  // outflow they give back in returnsMovementId.
  const move = async (
    kind: "expense" | "expense_return" | "deposit_removal" | "deposit_return" | "manual_inflow",
    amountMinor: number,
    returnsMovementId?: string,
  ) => (await owner.cashSessions.movementRecord({ sessionId: session.id, kind, amountMinor, description: kind, returnsMovementId, ...key() })).movement;
  const detail = () => owner.cashSessions.detail({ sessionId: session.id });
  return { owner, session, sessionId: session.id, branchId, staff, move, detail };
}

function newBranch(): string {
  const id = randomUUID();
  // Copying an existing branch fills every field of the record; only the id and the name are new.
  const [first] = gym.records.all(branches);
  if (!first) throw new Error("The sample gym has no branch.");
  server.service.store.write(() => gym.records.put(branches, { ...first, id, name: `Branch ${id}` }));
  return id;
}

test("what can still be settled stays in the list behind a hundred newer sessions, but takes no more than half of it", async () => {
  const { owner, sessionId: open } = await openDrawer();
  const { move, sessionId: withDeposit } = await openDrawer();
  const { id: removalMovementId } = await move("deposit_removal", 900);
  // These two records are the patterns for addClosed(). A copied session keeps the branch and the
  // opener and gets its own id, time and state, and a copied removal is tied to its new session.
  const [session, removal] = [gym.records.get(cashSessions, withDeposit)!, gym.records.get(cashMovements, removalMovementId)!];
  // Counts on across the calls of addClosed(), so a later batch is newer than the batches before
  // it and than both drawers opened above.
  let minutes = 0;
  /** Each a minute after the one before. */
  const addClosed = (count: number, hasDeposit: boolean) =>
    server.service.store.write(() => {
      for (let added = 0; added < count; added += 1) {
        const [id, openedAt] = [randomUUID(), new Date(Date.parse(session.openedAt) + ++minutes * 60_000).toISOString()];
        gym.records.put(cashSessions, { ...session, id, openedAt, state: "closed" });
        if (hasDeposit) gym.records.put(cashMovements, { ...removal, id: randomUUID(), sessionId: id });
      }
    });
  const listed = async () => {
    const { sessions, truncated } = await owner.cashSessions.list();
    // The list stops at 100 sessions, and truncated says that there are more: the two drawers and
    // the first batch already make 102.
    expect([sessions.length, truncated]).toEqual([100, true]);
    return sessions.map(({ id }) => id);
  };
  // By time alone these 100 would fill the list and push out the two older drawers, which are both
  // still open.
  addClosed(100, false);
  expect(await listed()).toEqual(expect.arrayContaining([open, withDeposit]));

  // The loss accounts for the whole 900, and the session has to stay in the list all the same.
  await owner.cashSessions.depositDiscrepancy({ removalMovementId, amountMinor: 900, reason: "Lost", ...key() });
  expect(await listed()).toContain(withDeposit);
  // A hundred sessions with an unsettled removal are followed by fifty newer ones without. The
  // open drawer and the fifty newest take 51 places, which leaves at most 49 for the rest.
  addClosed(100, true);
  addClosed(50, false);
  // Relies on all() giving the records in the order in which they were put, so that the last fifty
  // are the batch just added.
  const newest = gym.records.all(cashSessions).slice(-50);
  expect(await listed()).toEqual(expect.arrayContaining([open, ...newest.map(({ id }) => id)]));
});

test("what the drawer should hold follows its opening, its movements and the last baseline count", async () => {
  const { owner, sessionId, move, detail } = await openDrawer();
  const expense = await move("expense", 20_000);
  await move("expense_return", 5_000, expense.id);
  await move("manual_inflow", 3_000);
  // 100,000 - 20,000 + 5,000 + 3,000 = 88,000.
  expect((await detail()).session.expected).toMatchObject({ known: true, amountMinor: 88_000, basis: "counted_opening" });

  const mistaken = await move("expense", 8_000);
  // Each call makes its own key, so the second one is a new correction and no replay, and it is
  // refused because the expense has been corrected already. The first takes the whole 8,000 out
  // again, which brings the drawer from 80,000 back to 88,000.
  const correct = () => owner.cashSessions.movementCorrect({ movementId: mistaken.id, reason: "Paid by card", ...key() });
  expect((await correct()).movement).toMatchObject({ amountMinor: 8_000, effectiveAmountMinor: 0, correctedAmountMinor: 8_000 });
  await expect(correct()).rejects.toMatchObject({ status: 409 });
  expect((await detail()).session.expected.amountMinor).toBe(88_000);

  const baseline = await owner.cashSessions.countStart({ sessionId, purpose: "baseline", ...key() });
  // While a count is under way, not even the smallest movement may change what is being counted.
  await expect(move("manual_inflow", 1)).rejects.toMatchObject({ status: 400 });
  await owner.cashSessions.countComplete({ countId: baseline.count.id, countedAmountMinor: 87_000 });
  await move("manual_inflow", 1_000);
  // The baseline takes the place of the opening and of all movements before it. 87,000 + 1,000
  // happens to be 88,000 again, so only the basis tells this result from the one above.
  expect((await detail()).session.expected).toMatchObject({ amountMinor: 88_000, basis: "baseline" });

  const closing = await owner.cashSessions.countStart({ sessionId, purpose: "closing", ...key() });
  const { session } = await owner.cashSessions.countComplete({ countId: closing.count.id, countedAmountMinor: 87_500 });
  // 87,500 counted against 88,000 expected is 500 short. Completing the closing count is what
  // closes the session, and from then on it takes no movements.
  expect(session).toMatchObject({ state: "closed", countedAmountMinor: 87_500, variance: { known: true, amountMinor: -500 } });
  await expect(move("manual_inflow", 1)).rejects.toMatchObject({ status: 400 });
});

test("a return gives back no more than is left of an outflow of its own kind", async () => {
  const { owner, move } = await openDrawer();
  const expense = await move("expense", 1_000);
  await move("expense_return", 600, expense.id);
  // 600 of the 1,000 is back, so 400 is left and 401 is one too many.
  await expect(move("expense_return", 401, expense.id)).rejects.toMatchObject({ status: 400 });
  await expect(move("deposit_return", 100, expense.id)).rejects.toMatchObject({ status: 400 });
  // An expense can be corrected as long as nothing was given back on it, as the test before shows;
  // this one has a return. The inflow below is refused although it has none.
  await expect(owner.cashSessions.movementCorrect({ movementId: expense.id, reason: "Wrong", ...key() })).rejects.toMatchObject({ status: 400 });
  const { id: inflow } = await move("manual_inflow", 1_000);
  await expect(owner.cashSessions.movementCorrect({ movementId: inflow, reason: "Wrong", ...key() })).rejects.toMatchObject({ status: 400 });
  await expect(move("manual_inflow", 100_000_000_001)).rejects.toMatchObject({ status: 400, data: { error: expect.stringContaining("too high") } });
});

test("every keyed write is refused without the right, done once and then answered from memory", async () => {
  const { owner, sessionId, branchId, staff, move } = await openDrawer();
  const { api: trainer } = server.signIn("trainer@tovrek.test");
  // Sends one key three times. The trainer's refused attempt must not use the key up, since the
  // owner's first write with it has to go through. The owner's second write has to give the same
  // answer, marked as replayed. The caller gets the first answer, whose ids the later steps build
  // on.
  const once = async <Answer extends { replayed: boolean }>(write: (api: Client, requestKey: string) => Promise<Answer>): Promise<Answer> => {
    const requestKey = randomUUID();
    await expect(write(trainer, requestKey)).rejects.toMatchObject({ status: 403 });
    const answer = await write(owner, requestKey);
    expect(await write(owner, requestKey)).toEqual({ ...answer, replayed: true });
    return answer;
  };
  const moved = { sessionId, amountMinor: 500, description: "Tea" } as const;
  const { movement } = await once((api, requestKey) => api.cashSessions.movementRecord({ ...moved, kind: "expense", requestKey }));
  await once((api, requestKey) => api.cashSessions.movementCorrect({ movementId: movement.id, reason: "Paid by card", requestKey }));

  const { id: removalMovementId } = await move("deposit_removal", 900);
  const credit = { accountReference: "Main", bankTransactionReference: "TX1", evidenceKind: "citation", evidenceReference: "Statement" } as const;
  const verified = await once((api, requestKey) => api.cashSessions.depositVerify({ removalMovementId, amountMinor: 100, ...credit, requestKey }));
  const verificationId = verified.deposit.verifications[0]?.id ?? "";
  // Taking the verified 100 back leaves all 900 outstanding again, which the discrepancy of 900
  // below needs.
  await once((api, requestKey) => api.cashSessions.depositCorrect({ verificationId, reason: "Another deposit", requestKey }));
  const lost = await once((api, requestKey) => api.cashSessions.depositDiscrepancy({ removalMovementId, amountMinor: 900, reason: "Lost", requestKey }));
  const late = { kind: "verified_deposit", discrepancyId: lost.discrepancy.id, amountMinor: 900, reason: "Found", ...credit } as const;
  await once((api, requestKey) => api.cashSessions.depositDiscrepancyReclassify({ ...late, requestKey }));

  const sides = { outgoingAssignmentId: null, incomingAssignmentId: staff("admin") };
  const start = () => once((api, requestKey) => api.cashSessions.handoverStart({ sessionId, ...sides, requestKey }));
  // The first handover is cancelled, and the second goes on to the approval. Neither names an
  // outgoing side, so the incoming count is the only one that the approval waits for.
  const { id: cancelled } = (await start()).handover;
  await once((api, requestKey) => api.cashSessions.handoverCancel({ handoverId: cancelled, reason: "Later", requestKey }));
  const { id: handoverId } = (await start()).handover;
  // 100,000 less the removal of 900. The expense of 500 was corrected and no longer counts.
  await once((api, requestKey) => api.cashSessions.handoverAcknowledge({ handoverId, side: "incoming", countedAmountMinor: 99_100, requestKey }));
  await once((api, requestKey) => api.cashSessions.handoverApprove({ handoverId, reason: "Ill today", requestKey }));

  const { count } = await once((api, requestKey) => api.cashSessions.countStart({ sessionId, purpose: "closing", requestKey }));
  // Takes no request key, so it cannot go through once(). It has to come before the change, which
  // is recorded against a closed session.
  await owner.cashSessions.countComplete({ countId: count.id, countedAmountMinor: 99_100 });
  const drawer = { branchId, currency: "INR" } as const;
  const change = { ...drawer, direction: "removal", amountMinor: 100, sourceOrDestination: "Safe", purpose: "Too much", priorSessionId: sessionId } as const;
  await once((api, requestKey) => api.cashSessions.changeRecord({ ...change, requestKey }));
  const { session } = await once((api, requestKey) => api.cashSessions.open({ ...drawer, opening: { kind: "unspecified" }, requestKey }));
  // An opening that nobody counted leaves the expected amount unknown, which is null and not 0.
  expect(session.expected).toMatchObject({ known: false, amountMinor: null, basis: "unknown_opening" });

  // A key is bound to what was asked with it. The same key with another purpose is refused instead
  // of being answered with the baseline count.
  const requestKey = randomUUID();
  await owner.cashSessions.countStart({ sessionId: session.id, purpose: "baseline", requestKey });
  await expect(owner.cashSessions.countStart({ sessionId: session.id, purpose: "closing", requestKey })).rejects.toMatchObject({
    status: 409,
    data: { error: "request_key_reused" },
  });
});

test("both sides acknowledge one count before the drawer passes", async () => {
  const { owner, sessionId, staff, detail } = await openDrawer();
  const sides = { outgoingAssignmentId: staff("owner"), incomingAssignmentId: staff("admin") };
  const { handover } = await owner.cashSessions.handoverStart({ sessionId, ...sides, ...key() });
  // The owner counts for the colleague only after their own side.
  expect(handover.permissions).toMatchObject({ acknowledgeOutgoing: true, acknowledgeIncoming: false });
  const handoverId = handover.id;
  // The handover starts a count of its own and makes it the active one. That count cannot be
  // abandoned by itself.
  expect((await detail()).session.activeCount).toMatchObject({ id: handover.countId, purpose: "handover" });
  await expect(owner.cashSessions.countAbandon({ countId: handover.countId, reason: "Later" })).rejects.toMatchObject({ status: 400 });

  const acknowledge = (api: typeof owner, side: "outgoing" | "incoming", countedAmountMinor: number) =>
    api.cashSessions.handoverAcknowledge({ handoverId, side, countedAmountMinor, ...key() });
  // The admin cannot acknowledge for the owner, while the owner may count for the admin once their
  // own side is done.
  await expect(acknowledge(admin.api, "outgoing", 100_000)).rejects.toMatchObject({ status: 403 });
  const counted = await acknowledge(owner, "outgoing", 100_000);
  expect(counted.handover.permissions).toMatchObject({ acknowledgeOutgoing: false, acknowledgeIncoming: true });
  // One side is not enough. The same call goes through below, after both have given 100,000.
  await expect(owner.cashSessions.handoverFinalize({ handoverId })).rejects.toMatchObject({ status: 400 });
  const agreed = await acknowledge(admin.api, "incoming", 100_000);
  expect(agreed.handover.disagreement).toBe(false);
  expect((await owner.cashSessions.handoverFinalize({ handoverId })).handover).toMatchObject({ status: "complete", agreedAmountMinor: 100_000 });
  // The finished handover releases its count, so the session has no active count any more.
  expect((await detail()).session.activeCount).toBeNull();

  // Now the admin answers for the cash.
  await expect(owner.teamStaff.endAssignment({ assignmentId: staff("admin") })).rejects.toMatchObject({
    data: { error: "assignment_has_open_cash_session" },
  });
});

test("a drawer is handed to nobody who could not open it", async () => {
  const { owner, sessionId, staff } = await openDrawer();
  // The trainer is not among the staff offered for a drawer, hence the empty string. The reception
  // is, so the refusal below is not due to an unknown assignment.
  expect([staff("trainer"), staff("reception")]).toEqual(["", expect.stringMatching(/./)]);
  const start = (incomingAssignmentId: string) => owner.cashSessions.handoverStart({ sessionId, outgoingAssignmentId: null, incomingAssignmentId, ...key() });
  // They hold their rights at other branches.
  await expect(start(staff("reception"))).rejects.toMatchObject({ status: 400 });
  // The same call with the admin goes through, so the refusal above depended on who was to take
  // the drawer.
  await start(staff("admin"));
});

test("sides that counted differently can only cancel, and an absent one needs an approval", async () => {
  const { owner, sessionId, staff } = await openDrawer();
  // Passing null means that the outgoing side is absent and will not count.
  const start = async (outgoingAssignmentId: string | null) =>
    (await owner.cashSessions.handoverStart({ sessionId, outgoingAssignmentId, incomingAssignmentId: staff("admin"), ...key() })).handover.id;
  const acknowledge = async (handoverId: string, side: "outgoing" | "incoming", countedAmountMinor: number) =>
    (await owner.cashSessions.handoverAcknowledge({ handoverId, side, countedAmountMinor, ...key() })).handover;

  const disputed = await start(staff("owner"));
  await acknowledge(disputed, "outgoing", 100_000);
  // The sides are 1,000 apart. Neither finishing nor an approval can settle that, which leaves the
  // cancellation as the way out.
  expect(await acknowledge(disputed, "incoming", 99_000)).toMatchObject({ disagreement: true, permissions: { resolve: false, cancel: true } });
  await expect(owner.cashSessions.handoverApprove({ handoverId: disputed, reason: "Go on", ...key() })).rejects.toMatchObject({ status: 400 });
  expect((await owner.cashSessions.handoverCancel({ handoverId: disputed, reason: "Count again", ...key() })).handover.status).toBe("cancelled");

  // With no outgoing side, the incoming count alone becomes the agreed amount, and the approval
  // ends the handover as exceptional and not as complete.
  const exceptional = await start(null);
  await acknowledge(exceptional, "incoming", 100_000);
  const { handover } = await owner.cashSessions.handoverApprove({ handoverId: exceptional, reason: "Ill today", ...key() });
  expect(handover).toMatchObject({ status: "exceptional", agreedAmountMinor: 100_000 });
});

test("cash for the bank stays open until every part is accounted for", async () => {
  const { owner, sessionId, move, detail } = await openDrawer();
  const removal = await move("deposit_removal", 50_000);
  const credit = { accountReference: "Main", bankTransactionReference: "TX1", evidenceKind: "citation", evidenceReference: "Statement" } as const;
  const verify = (amountMinor: number) => owner.cashSessions.depositVerify({ removalMovementId: removal.id, amountMinor, ...credit, ...key() });

  // One more than was removed; a refused verification takes nothing from the outstanding amount,
  // as the next lines show.
  await expect(verify(50_001)).rejects.toMatchObject({ status: 400 });
  const { deposit } = await verify(30_000);
  expect(deposit).toMatchObject({ state: "partially_verified", outstandingAmountMinor: 20_000 });
  // Of the 20,000 still outstanding, 5,000 comes back and 15,000 is put down as lost. A recorded
  // loss counts as accounted for, so nothing is left open.
  await move("deposit_return", 5_000, removal.id);
  const recorded = await owner.cashSessions.depositDiscrepancy({ removalMovementId: removal.id, amountMinor: 15_000, reason: "Lost", ...key() });
  expect(recorded.reconciliation).toMatchObject({ reconciled: true, outstandingAmountMinor: 0 });

  const mistaken = deposit.verifications[0]?.id ?? "";
  // Only the 30,000 of this verification becomes outstanding again; the return and the loss stay
  // as they are. That makes room for verifying 30,000 a second time.
  const corrected = await owner.cashSessions.depositCorrect({ verificationId: mistaken, reason: "Another deposit", ...key() });
  expect(corrected.deposit).toMatchObject({ state: "discrepancy_recorded", outstandingAmountMinor: 30_000 });
  await verify(30_000);

  // This is only a request. The loss turns into a return when somebody approves it.
  const { request } = await owner.cashSessions.depositDiscrepancyReclassify({
    kind: "physical_return",
    discrepancyId: recorded.discrepancy.id,
    amountMinor: 15_000,
    reason: "Found in the bag",
    sessionId,
    description: "Brought back",
    ...key(),
  });
  const { requests } = await owner.cashSessions.depositReclassificationRequests({ removalMovementId: removal.id });
  // The owner raised the request and may decide it as well, unlike the admin in the next test.
  expect(requests).toMatchObject([{ id: request.id, status: "pending", canDecide: true, raisedByViewer: true }]);
  const { depositDiscrepancyReclassifyApprove: approve, depositDiscrepancyReclassifyReject: reject } = owner.cashSessions;
  await approve({ requestId: request.id });
  // A second approval is a conflict, while rejecting an approved request is answered as a bad one.
  await expect(approve({ requestId: request.id })).rejects.toMatchObject({ status: 409 });
  await expect(reject({ requestId: request.id })).rejects.toMatchObject({ status: 400 });

  const { session, deposits } = await detail();
  // The returns of 5,000 and 15,000 and the verified 30,000 make up the 50,000 removed, and the
  // approved request has used up the discrepancy. The drawer should hold 100,000 - 50,000 + 20,000
  // = 70,000.
  expect(deposits).toMatchObject([{ state: "partly_returned_verified", returnedAmountMinor: 20_000, verifiedAmountMinor: 30_000, discrepancyAmountMinor: 0 }]);
  expect(session.expected.amountMinor).toBe(70_000);
});

test("somebody else decides what became of lost cash, which whoever asked has brought back", async () => {
  const { owner, sessionId, branchId, staff, move, detail } = await openDrawer();
  // With this right the admin can record the loss and ask for the reclassification at this branch,
  // but the admin's own request is left for somebody else to decide.
  gym.grant(admin, "finance.cash_deposit.resolve_discrepancy", branchId);
  const { id: removalMovementId } = await move("deposit_removal", 900);
  const lost = await admin.api.cashSessions.depositDiscrepancy({ removalMovementId, amountMinor: 900, reason: "Lost", ...key() });
  const found = {
    kind: "physical_return",
    discrepancyId: lost.discrepancy.id,
    amountMinor: 900,
    reason: "Found",
    sessionId,
    description: "In the bag",
  } as const;
  const { request } = await admin.api.cashSessions.depositDiscrepancyReclassify({ ...found, ...key() });
  expect((await admin.api.cashSessions.depositReclassificationRequests({ removalMovementId })).requests).toMatchObject([{ canDecide: false }]);
  await expect(admin.api.cashSessions.depositDiscrepancyReclassifyApprove({ requestId: request.id })).rejects.toMatchObject({ status: 403 });
  await owner.cashSessions.depositDiscrepancyReclassifyApprove({ requestId: request.id });
  // The return is put down to the admin, who asked for it, and not to the owner, who approved it.
  expect((await detail()).deposits).toMatchObject([{ state: "returned", returns: [{ amountMinor: 900, handlerAssignmentId: staff("admin") }] }]);
});

test("lost cash that turns up after its session was closed goes into the drawer's open session", async () => {
  const { owner, sessionId, branchId, move } = await openDrawer();
  const { id: removalMovementId } = await move("deposit_removal", 900);
  const { discrepancy } = await owner.cashSessions.depositDiscrepancy({ removalMovementId, amountMinor: 900, reason: "Lost", ...key() });
  const { count } = await owner.cashSessions.countStart({ sessionId, purpose: "closing", ...key() });
  // The removal has already lowered the expected amount to 99,100, so the session closes without a
  // difference although the 900 is lost.
  await owner.cashSessions.countComplete({ countId: count.id, countedAmountMinor: 99_100 });
  const found = { kind: "physical_return", discrepancyId: discrepancy.id, amountMinor: 900, reason: "Found", sessionId, description: "In the bag" } as const;
  const { request } = await owner.cashSessions.depositDiscrepancyReclassify({ ...found, ...key() });
  const approve = () => owner.cashSessions.depositDiscrepancyReclassifyApprove({ requestId: request.id });
  // No session of this drawer is open to take the cash. The refusal leaves the request pending, so
  // the same one can be approved after the next opening.
  await expect(approve()).rejects.toMatchObject({ status: 400 });
  const opening = { kind: "counted", amountMinor: 99_100, source: "Safe count" } as const;
  const { session } = await owner.cashSessions.open({ branchId, currency: "INR", opening, ...key() });
  await approve();
  // 99,100 + 900 = 100,000 in the new session, although the request names the closed one.
  expect((await owner.cashSessions.detail({ sessionId: session.id })).session.expected.amountMinor).toBe(100_000);
});

test("between two sessions cash is added after the latest closed one only", async () => {
  const { owner, sessionId, branchId, detail } = await openDrawer();
  const change = { branchId, currency: "INR", direction: "addition", amountMinor: 500, sourceOrDestination: "Owner", purpose: "Change" } as const;
  // A fresh key each time keeps the last call from being answered with the change recorded before
  // it.
  const record = () => owner.cashSessions.changeRecord({ ...change, priorSessionId: sessionId, ...key() });
  // The session is still open here, and cash added then would be a movement and not a change
  // between two sessions.
  await expect(record()).rejects.toMatchObject({ status: 400 });
  const { count } = await owner.cashSessions.countStart({ sessionId, purpose: "closing", ...key() });
  await owner.cashSessions.countComplete({ countId: count.id, countedAmountMinor: 100_000 });
  await record();
  expect((await detail()).changes).toMatchObject([change]);
  // From this opening on, the closed session is no longer the point where the drawer stands, so a
  // change after it is refused again.
  await owner.cashSessions.open({ branchId, currency: "INR", opening: { kind: "unspecified" }, ...key() });
  await expect(record()).rejects.toMatchObject({ status: 400 });
});

test("without the right at that branch nothing is opened, moved or seen", async () => {
  const { sessionId, branchId } = await openDrawer();
  // The reception has rights at other branches, but the branch of this drawer was created for the
  // test and is not one of them.
  const { api } = reception;
  const opening = { branchId, currency: "INR", opening: { kind: "unspecified" }, ...key() } as const;
  await expect(api.cashSessions.open(opening)).rejects.toMatchObject({ status: 403 });
  await expect(api.cashSessions.detail({ sessionId })).rejects.toMatchObject({ status: 403 });
  // The session is open and takes such an expense from the owner, so the 403 comes from the right
  // and not from the state of the drawer.
  await expect(api.cashSessions.movementRecord({ sessionId, kind: "expense", amountMinor: 1, description: "Tea", ...key() })).rejects.toMatchObject({
    status: 403,
  });
});
