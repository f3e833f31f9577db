/*
 * Runs whole phones against a test server and checks what becomes of queued saves: sent, kept
 * waiting, refused or discarded. A test usually queues saves on the desk, tells the server to fail
 * in some way, starts a replay or a full sync cycle, and then reads both the phone's outbox and
 * the server's books. The two sides are compared because a save must take effect once at the
 * server and also leave the phone in the right state. Order matters throughout: a fault has to be
 * set before the run that should meet it, and saves are expected to go out in the order of their
 * times.
 */
import { checkOut } from "@/data/outbox/kinds/check-out";
import type { OutboxKind } from "@/data/outbox/kinds/offline-kinds";
import { countEffects, readBooks } from "@/testing/phones/books";
import { Desk } from "@/testing/phones/desk";
import { GymServer } from "@/testing/phones/gym-server";
import { MEMBER_DISCARDED_COPY } from "./replay-refusals";

/**
 * One server serves the whole file and is reset before each test, while each test gets a desk of
 * its own, whose phone is discarded afterwards.
 */
let server: GymServer;
let desk: Desk;

beforeAll(async () => {
  server = await GymServer.start();
});
beforeEach(async () => {
  await server.reset(20);
  desk = await Desk.open(server);
});
afterEach(() => desk.phone.discard());
afterAll(() => server.stop());

const DAY_MS = 86_400_000;
/**
 * Gives entries such as "cashReport pending". Tests read an empty list as nothing left to send or
 * to sort out.
 */
const kindsOnPhone = async () => (await desk.readOutbox()).map(({ kind, state }) => `${kind} ${state}`);
const reasons = async () => (await desk.readOutbox()).map(({ lastError }) => lastError);

/**
 * The default key is the same for each save of a kind, so a test that queues one kind twice has to
 * pass keys. The plan is handed back because countEffects needs it to find the save in the
 * server's books.
 */
async function queue(kind: OutboxKind, key = `${kind}-1`) {
  const save = await desk.plan(kind);
  await desk.queue(key, save);
  return { key, save };
}

// The two rows are unreadable in different ways: new-1 has a kind that is not known here with a
// valid payload, new-2 a known kind with a payload that is not JSON.
test("a save that this version cannot read waits, and those behind it are sent", async () => {
  await desk.inStore(async (store) => {
    for (const [id, payload] of [
      ["new-1", "{}"],
      ["new-2", "no JSON"],
    ]) {
      // Written straight into the table, since the desk only queues saves it can plan. A
      // created_at of 1 makes both older than the cash report, so they stand in front of it.
      await store.exec("INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES (?, ?, ?, '', 1)", [
        id!,
        id === "new-1" ? "lockerRent" : "checkIn",
        payload!,
      ]);
    }
  });
  const { key, save } = await queue("cashReport");
  await desk.syncCycle();
  expect(countEffects(await readBooks(server), key, save)).toBe(1);
  // Both still count as pending: being unreadable is no refusal, and neither row is dropped.
  expect(await desk.app.readOutboxCountsForScope(desk.scope)).toMatchObject({ pending: 2 });
});

test("what a long day without a network has left is sent in one sync", async () => {
  for (let key = 0; key < 120; key += 1) await queue("cashReport", `cash-${key}`);
  await desk.syncCycle();
  expect(await kindsOnPhone()).toEqual([]);
  // Counting the calls as well shows that each of the 120 saves went out once, with none repeated
  // on the way.
  expect((await server.calls()).filter(({ path }) => path === "membershipPayments.report")).toHaveLength(120);
});

test("after a 429 nothing more is sent until the next run", async () => {
  for (const key of ["one", "two", "three"]) await queue("cashReport", key);
  // The fault would last for far more calls than there are saves, so a run that went on after the
  // first 429 would show up below as more than one such call.
  await server.fail({ path: "membershipPayments.report", kind: "status", status: 429, times: 99 });
  // Deferred with needsAttention 0: being told to slow down says nothing against the save itself.
  expect(await desk.app.triggerOutboxReplay(desk.scope)).toEqual({ status: "deferred", sent: 0, needsAttention: 0 });
  expect((await server.calls()).filter(({ status }) => status === 429)).toHaveLength(1);
});

test("a replay ends at the save under way when another gym is opened, and goes on once its own is open again", async () => {
  for (const key of ["one", "two"]) await queue("cashReport", key);
  // The delay keeps the first report under way while the other gym is opened. The run is
  // deliberately not awaited until after that.
  await server.fail({ path: "membershipPayments.report", kind: "delay", ms: 500 });
  const run = desk.app.triggerOutboxReplay(desk.scope);
  await desk.app.openGym({ ...desk.scope, businessId: "another" });
  // The save already under way is finished and counted, so sent is 1; the second one is left for
  // later.
  expect(await run).toEqual({ status: "inactive", sent: 1, needsAttention: 0 });
  // Asking for the old gym's replay while another is open sends nothing. Only after openGym does
  // the remaining save go out.
  expect(await desk.app.triggerOutboxReplay(desk.scope)).toEqual({ status: "inactive", sent: 0, needsAttention: 0 });
  await desk.app.openGym(desk.scope);
  expect(await desk.app.triggerOutboxReplay(desk.scope)).toEqual({ status: "done", sent: 1, needsAttention: 0 });
});

test("the end of a gym's access wipes its copy and tells how many saves went with it", async () => {
  // A desk of its own, because its copy is wiped. afterEach knows only the shared desk, so this
  // phone has to be discarded at the end of the test.
  const reception = await Desk.open(server, "reception@tovrek.test");
  await reception.queue("cash", await reception.plan("cashReport"));
  await server.setAccess("reception@tovrek.test", true);
  await reception.syncCycle();
  // The 1 is the cash report queued above, which was never sent.
  expect(reception.app.syncEvents.at(-1)).toMatchObject({ status: "access-revoked", discardedUnsent: 1 });
  expect(await reception.app.readCopy(reception.scope)).toBeNull();
  await reception.phone.discard();
});

test("a discarded check-out leaves the visit that still waits for its own retry", async () => {
  const { save } = await queue("checkIn", "arrival");
  const memberId = "memberId" in save ? save.memberId : "";
  await desk.queue("departure", { kind: "checkOut", memberId, visitId: "local:arrival" });
  await server.fail({ path: "attendanceVisits.recordOffline", kind: "status", status: 409, error: "not entitled at arrival" });
  await desk.app.triggerOutboxReplay(desk.scope);
  // The check-out was not sent at all: its visit is a check-in that needs attention, so
  // resolveVisit answers "refused" and the kind's own copy is stored.
  expect(await reasons()).toEqual(["not entitled at arrival", "The visit for this check-out still needs attention. Resolve it first, then retry."]);

  // Entry 1 is the check-out, as the reasons above show the order.
  await desk.app.discardOutboxEntry(desk.scope, (await desk.readOutbox())[1]!);
  // Names a visit by its request key where it has one, else by its id. So the same visit reads
  // "local:arrival" while it exists only on the phone and "arrival" once the server's record has
  // replaced it.
  const visitIds = async () =>
    ((await desk.app.readCopy(desk.scope))!.visits as { id: string; requestKey?: string }[]).map(({ id, requestKey }) => requestKey ?? id);
  expect(await visitIds()).toContain("local:arrival");
  await desk.app.retryOutboxEntry(desk.scope, "arrival");
  expect(await visitIds()).toContain("arrival");
});

test("what was saved for a new member keeps their name when they are discarded, and each save says what helps, also beside one that can't be read", async () => {
  const { app, scope } = desk;
  // The double quotes in the name are escaped inside a JSON payload, so a name copied there
  // without proper escaping would come out wrong or break the payload.
  await desk.queue("member", { kind: "addMember", displayName: 'Nadia "Nan" Quill' });
  for (const kind of ["checkIn", "cashReport"] as const) {
    await desk.queue(kind, { ...(await desk.plan(kind)), memberId: "local:member" } as Parameters<Desk["queue"]>[1]);
  }
  await desk.queue("departure", { kind: "checkOut", memberId: "local:member", visitId: "local:checkIn" });
  // This payload contains the quoted local id but is no valid JSON. Whatever looks for saves of
  // the member comes upon this row too and must not fail on it.
  await desk.inStore((store) =>
    store.exec(`INSERT INTO outbox (id, kind, payload, occurred_at, created_at) VALUES ('odd', 'checkIn', '{"local:member"', '', 1)`),
  );
  await server.fail({ path: "members.create", kind: "status", status: 409, error: "member number is already taken" });
  await app.triggerOutboxReplay(scope);

  const discard = async (key: string) => app.discardOutboxEntry(scope, (await desk.readOutbox()).find(({ id }) => id === key)!);
  const told = async () => (await desk.readOutbox()).map(({ id, lastError, payload }) => [id, lastError, payload.memberDisplayName]);
  const forNadia = (key: string, reason = MEMBER_DISCARDED_COPY) => [key, reason, 'Nadia "Nan" Quill'];
  await discard("member");
  // The odd row is not in the list, and the other three keep the name although the member they
  // were saved for is gone.
  expect(await told()).toEqual([forNadia("checkIn"), forNadia("cashReport"), forNadia("departure")]);
  await app.retryOutboxEntry(scope, "cashReport");
  await discard("checkIn");
  // With the check-in gone too, the check-out lacks its visit, and its text changes to say so. The
  // retried cash report is back with the same reason, as its member is still missing.
  expect(await told()).toEqual([forNadia("cashReport"), forNadia("departure", checkOut.copy.visitGone)]);
});

test("a check-out that is discarded after its visit was sent lets pulls change the visit again", async () => {
  const { save } = await queue("checkIn", "arrival");
  await desk.queue("departure", { kind: "checkOut", memberId: "memberId" in save ? save.memberId : "", visitId: "local:arrival" });
  // Fails once only, so that the retry of the arrival below gets through.
  await server.fail({ path: "attendanceVisits.recordOffline", kind: "status", status: 409, error: "not entitled at arrival", times: 1 });
  await desk.app.triggerOutboxReplay(desk.scope);
  // Read before the retry, as a screen would still show it. The discard then works with an entry
  // that may have changed since.
  const shown = (await desk.readOutbox())[1]!;
  await desk.app.retryOutboxEntry(desk.scope, "arrival");
  await desk.app.discardOutboxEntry(desk.scope, shown);
  // Accepting the visit guards its row for as long as a check-out for it is not done. An empty
  // pending_local_ids shows that the discard has lifted that guard as well.
  expect([await kindsOnPhone(), await desk.inStore((store) => store.queryAll("SELECT * FROM pending_local_ids"))]).toEqual([[], []]);
});

test("a save that a firewall stops each time holds up the others four times, and is never refused for it", async () => {
  await queue("cashReport", "stopped");
  await queue("checkIn", "behind");
  // Five failures for five runs, one attempt in each. In the first four the run stops at the cash
  // report; in the fifth it fails again, but the check-in behind it is sent.
  await server.fail({ path: "membershipPayments.report", kind: "page", status: 403, times: 5 });
  const sent = [];
  for (let run = 0; run < 5; run += 1) sent.push((await desk.app.triggerOutboxReplay(desk.scope)).sent);
  expect(sent).toEqual([0, 0, 0, 0, 1]);
  // The fault is used up by the sixth run, so the cash report goes through without ever having
  // needed attention.
  expect(await desk.app.triggerOutboxReplay(desk.scope)).toEqual({ status: "done", sent: 1, needsAttention: 0 });
});

test("an answer that names no record does not count as the server's, and the save is sent again", async () => {
  const { key, save } = await queue("cashReport");
  // A blank answer gives serverRefOf nothing to return, so the save must stay pending instead of
  // being marked done.
  await server.fail({ path: "membershipPayments.report", kind: "blank", times: 1 });
  expect(await desk.app.triggerOutboxReplay(desk.scope)).toMatchObject({ status: "deferred", sent: 0 });
  expect(await kindsOnPhone()).toEqual(["cashReport pending"]);
  expect(await desk.app.triggerOutboxReplay(desk.scope)).toMatchObject({ sent: 1 });
  // However often it was sent, the books hold it once.
  expect(countEffects(await readBooks(server), key, save)).toBe(1);
});

test("whoever follows a kept save hears that it waits, was refused, was discarded or was sent", async () => {
  for (const key of ["refused", "sent"]) await queue("cashReport", key);
  const states = () => Promise.all(["refused", "sent"].map((key) => desk.app.readKeptState(desk.scope, key)));
  const seen = [await states()];
  // The 409 lasts for one call, so it meets the save queued first, and the second is accepted in
  // the same run.
  await server.fail({ path: "membershipPayments.report", kind: "status", status: 409, error: "This member is archived.", times: 1 });
  await desk.app.triggerOutboxReplay(desk.scope);
  seen.push(await states());
  await desk.app.discardOutboxEntry(desk.scope, (await desk.readOutbox())[0]!);
  seen.push(await states());
  // One row for each moment: before the replay, after it, and after the refused save was
  // discarded. "sent" can still be told although that save has left the list.
  expect(seen).toEqual([
    ["waiting", "waiting"],
    ["refused", "sent"],
    ["gone", "sent"],
  ]);
});

test("a visit stays in the lists from the tap to its check-out", async () => {
  const { save } = await queue("checkIn", "arrival");
  await desk.queue("departure", { kind: "checkOut", memberId: "memberId" in save ? save.memberId : "", visitId: "local:arrival" });
  await server.fail({ path: "attendanceVisits.checkOut", kind: "status", status: 503, times: 2 });
  const seen = [];
  for (let cycle = 0; cycle < 2; cycle += 1) {
    await desk.syncCycle();
    const visits = (await desk.app.readCopy(desk.scope))!.visits as { requestKey?: string; checkedOutAt: string | null }[];
    seen.push(...visits.filter(({ requestKey }) => requestKey === "arrival").map(({ checkedOutAt }) => checkedOutAt !== null));
  }
  // Two entries over two cycles mean that the visit was listed exactly once each time, first as
  // open and then as checked out. A gap or a double would change the length.
  expect(seen).toEqual([false, true]);
});

test("what was saved for a new member is sent for the server's member, also when the clock has put it first", async () => {
  await desk.queue("member", { kind: "addMember", displayName: "Nadia Quill" });
  // A clock one minute behind gives the check-in an earlier time than the member it depends on. It
  // comes up first and has to be deferred until the member has a server id.
  desk.phone.clockOffsetMs = -60_000;
  const plan = await desk.plan("checkIn");
  await desk.queue("visit", { ...plan, memberId: "local:member" } as typeof plan);
  desk.phone.clockOffsetMs = 0;
  await desk.syncCycle();
  const [member] = (await server.records<{ id: string; displayName: string }>("members")).filter(({ displayName }) => displayName === "Nadia Quill");
  const [visit] = (await server.records<{ requestKey: string; memberId: string }>("visits")).filter(({ requestKey }) => requestKey === "visit");
  // The server never sees the local id: the visit belongs to the member it created itself.
  expect(visit?.memberId).toBe(member!.id);
  expect(await kindsOnPhone()).toEqual([]);
});

test("once a new member is sent, all that waits for them stands under the server's id, also what was entered on a screen still open", async () => {
  const { scope, app } = desk;
  await desk.queue("member", { kind: "addMember", displayName: "Nadia Quill" });
  const forMember = async (key: string, kind: "checkIn" | "missedVisit") =>
    desk.queue(key, { ...(await desk.plan(kind)), memberId: "local:member" } as Parameters<Desk["queue"]>[1]);
  await forMember("visit", "checkIn");
  // Lets the member through but holds back the check-in, hence sent 1. That leaves a save waiting
  // at the moment the member's id changes.
  await server.fail({ path: "attendanceVisits.recordOffline", kind: "status", status: 503, times: 1 });
  expect(await app.triggerOutboxReplay(scope)).toMatchObject({ sent: 1 });
  // Still names the local id after the member was sent, as a screen opened earlier would.
  await forMember("missed", "missedVisit");

  const find = () => desk.inStore((store) => app.searchLocalMembers(store, "Nadia Quill"));
  const [member, ...others] = await find();
  // The id has the form of a server id, and others is empty, so the local row was replaced and
  // does not stand beside the new one.
  expect([member!.id, member!.memberNumber, others]).toEqual([expect.stringMatching(/^[0-9a-f-]{36}$/), expect.stringMatching(/./), []]);
  const [ofPhone] = await app.readRecordVisits(scope, member!.id);
  expect(ofPhone!.map(({ id }) => id)).toEqual(["local:visit", "local:missed"]);
  // Both payloads name the server's id: the check-in that was waiting, and the missed visit that
  // was queued later with the old one.
  expect((await desk.readOutbox()).map(({ payload }) => payload.memberId)).toEqual([member!.id, member!.id]);
  await desk.syncCycle();
  expect([await kindsOnPhone(), (await find()).length]).toEqual([[], 1]);
});

test("who was added and checked in at the server is there for this phone before the next pull", async () => {
  const { scope, app } = desk;
  // With all pulls failing, what the phone shows below can only come from the answers to its own
  // saves.
  await server.fail({ path: "staffSync.pull", kind: "status", status: 503, times: 99 });
  expect(await desk.save("member", { kind: "addMember", displayName: "Nadia Quill" })).toBe("recorded");
  const [member] = await desk.inStore((store) => app.searchLocalMembers(store, "Nadia Quill"));
  const plan = await desk.plan("checkIn");
  expect(await desk.save("visit", { ...plan, memberId: member!.id } as typeof plan)).toBe("recorded");
  const [ofPhone] = await app.readRecordVisits(scope, member!.id);
  expect(ofPhone!.map(({ requestKey, checkedOutAt }) => [requestKey, checkedOutAt])).toEqual([["visit", null]]);
  // Uses the id found on the phone, so this works only if the stored visit carries one that the
  // server knows.
  expect(await desk.save("end", { kind: "checkOut", memberId: member!.id, visitId: ofPhone![0]!.id })).toBe("recorded");
  expect((await app.readRecordVisits(scope, member!.id))[0]).toMatchObject([{ checkedOutAt: expect.any(String) }]);
});

test("a check-out waits for the visit under whatever id that has by then, and counts as soon as it is sent", async () => {
  const { scope, app } = desk;
  const { save } = await queue("checkIn", "arrival");
  const memberId = "memberId" in save ? save.memberId : "";
  // Names the visit by its local id even though the replay has already sent it.
  const leave = (key: string) => desk.queue(key, { kind: "checkOut", memberId, visitId: "local:arrival" });
  const visit = async () => (await app.readRecordVisits(scope, memberId))[0]!.find(({ requestKey }) => requestKey === "arrival")!;
  await app.triggerOutboxReplay(scope);
  await leave("departure");
  // The id is changed over on queueing, before any replay.
  expect((await desk.readOutbox()).map(({ payload }) => payload.visitId)).toEqual([(await visit()).id]);
  await app.triggerOutboxReplay(scope);
  // No pull runs in this test, so the check-out time comes from the stored answer.
  expect([await kindsOnPhone(), (await visit()).checkedOutAt]).toEqual([[], expect.any(String)]);
});

test("what another tab has sent counts as sent here too, and a check-out finds its visit", async () => {
  const { scope, app, phone } = desk;
  const { save } = await queue("checkIn", "arrival");
  await queue("cashReport", "cash");
  // A second app on the same phone, sharing its stored data with the first.
  const other = phone.start();
  await other.openGym(scope);
  expect(await other.triggerOutboxReplay(scope)).toMatchObject({ sent: 2 });
  expect([await app.readKeptState(scope, "arrival"), await app.readKeptState(scope, "cash")]).toEqual(["sent", "sent"]);

  await desk.queue("departure", { kind: "checkOut", memberId: "memberId" in save ? save.memberId : "", visitId: "local:arrival" });
  expect((await desk.readOutbox())[0]!.payload.visitId).not.toBe("local:arrival");
  // As it stands where it was queued in the very moment in which the visit was sent.
  await desk.inStore((store) => store.exec(`UPDATE outbox SET payload = json_set(payload, '$.visitId', 'local:arrival')`));
  // Here the change on queueing is undone, so resolveVisit has to find the server's id at the time
  // of sending.
  expect(await app.triggerOutboxReplay(scope)).toEqual({ status: "done", sent: 1, needsAttention: 0 });
});

test("nothing is sent once the next person has begun to sign in, also where the run was about to", async () => {
  await queue("cashReport");
  const { app, phone, scope } = desk;
  // Runs at the moment the replay asks whether the phone is connected. It returns true, so that
  // lack of a network can't be what stops the run.
  const signIn = () => {
    app.markBindingUnconfirmed();
    return true;
  };
  Object.defineProperty(phone, "connected", { get: signIn });
  // Holds only if the replay checks once more, after the connection, that it may still send for
  // this person.
  expect(await app.triggerOutboxReplay(scope)).toEqual({ status: "inactive", sent: 0, needsAttention: 0 });
  expect(await kindsOnPhone()).toEqual(["cashReport pending"]);
});

const TOO_OLD_CHECK_IN =
  "This check-in was recorded offline more than 7 days ago, so the server can no longer accept it. It may already be recorded — check the member’s visits online before recording again.";
const TOO_OLD_MISSED_VISIT = "This was recorded offline more than 7 days ago, so the server can no longer accept it. Record it again with today as the date.";
/**
 * The server's refusal "arrival must not be in the future" is reworded to this text by
 * refusalReason.
 */
const CLOCK_AHEAD = "This phone’s clock was ahead when this was saved. Fix the phone’s date and time, then discard and record again.";
const ANOTHER_DAY =
  "This check-out was saved offline for a visit from another day, so it was not sent. Check the visit list and check out again if it is still open.";

// savedAt and sentAt shift the phone's clock from the true time, at queueing and at replay. A
// savedAt of minus eight days with sentAt 0 makes the save eight days old when it is sent; the
// server's clock is not moved.
test.each<{ rule: string; kind: OutboxKind; savedAt?: number; sentAt?: number; told: string[] }>([
  { rule: "a check-in of a phone three days ahead is refused", kind: "checkIn", savedAt: 3 * DAY_MS, told: [CLOCK_AHEAD] },
  { rule: "a check-in of a phone three days behind counts", kind: "checkIn", savedAt: -3 * DAY_MS, told: [] },
  { rule: "a check-in seven days old is sent", kind: "checkIn", savedAt: -7 * DAY_MS, told: [] },
  { rule: "a check-in eight days old is not", kind: "checkIn", savedAt: -8 * DAY_MS, told: [TOO_OLD_CHECK_IN] },
  { rule: "a missed visit more than eight days old is not sent", kind: "missedVisit", sentAt: 8 * DAY_MS, told: [TOO_OLD_MISSED_VISIT] },
  { rule: "a check-out is not sent after the gym's midnight", kind: "checkOut", sentAt: DAY_MS, told: [ANOTHER_DAY] },
  { rule: "money without a time does not depend on the clock", kind: "cashReport", savedAt: 3 * DAY_MS, told: [] },
])("$rule", async ({ kind, savedAt = 0, sentAt = 0, told }) => {
  // Planned under the true clock; only the queueing below sees the shifted one.
  const save = await desk.plan(kind);
  desk.phone.clockOffsetMs = savedAt;
  await desk.queue("saved", save);
  desk.phone.clockOffsetMs = sentAt;
  await desk.app.triggerOutboxReplay(desk.scope);
  expect(await reasons()).toEqual(told);
  // Either nothing is left on the phone and the books hold one effect, or a reason is shown and
  // they hold none.
  expect(countEffects(await readBooks(server), "saved", save)).toBe(told.length === 0 ? 1 : 0);
});
