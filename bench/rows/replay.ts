/*
 * Compares two ways of emptying the same queue of check-ins: the application's own replay and a
 * bare loop that sends one request after another. For each sample the desk goes offline, queues 50
 * check-ins, reconnects and runs one of the two under the clock. Afterwards the visits on the
 * server and the entries left in the queue are counted, so a fast run that lost work shows in the
 * sample.
 */
import { randomUUID } from "node:crypto";
import { Desk } from "@/testing/phones/desk";
import { GymServer } from "@/testing/phones/gym-server";
import type { BenchRow, Sample } from "../row";

const CHECK_INS = 50;

let server: GymServer;
let desk: Desk;
let memberIds: string[];
let branchId: string;

export const row: BenchRow = {
  name: "replay",
  compares: "the replay of 50 queued check-ins, against 50 plain requests in series with the two commits that each needs",
  unit: "ms",
  limit: 1.3,
  rounds: 15,
  prepare: async () => {
    server = await GymServer.start();
    await server.reset(300);
    desk = await Desk.open(server);
    const copy = await desk.app.readCopy(desk.scope);
    // The queue takes the first 50 of these, one check-in for each member, so the 300 members must
    // include at least 50 active ones.
    memberIds = (copy!.members as { id: string; status: string }[]).filter(({ status }) => status === "active").map(({ id }) => id);
    branchId = (copy!.branches as { id: string }[])[0]!.id;
  },
  ours: () => timed(async () => (await desk.app.triggerOutboxReplay(desk.scope)).sent),
  reference: () => timed(sendPlainly),
  finish: async () => server.stop(),
};

/** Both sides begin with the same queue and end with an empty one. */
async function timed(send: () => Promise<number>): Promise<Sample> {
  const { phone, app, scope } = desk;
  // Offline before the first save, so that the check-ins pile up instead of being sent before the
  // clock starts.
  phone.connected = false;
  for (let index = 0; index < CHECK_INS; index += 1) {
    const told = await app.save(scope, `checkIn-${randomUUID()}`, { kind: "checkIn", memberId: memberIds[index]!, branchId });
    if (told !== "kept") throw new Error(`A check-in was not queued but ${told}.`);
  }
  phone.connected = true;
  const visitsBefore = await countVisits();
  const started = performance.now();
  const sent = await send();
  const value = performance.now() - started;
  // The clock has already stopped, so this sync adds nothing to the value.
  await app.syncCycle(scope);
  const { pending, done } = await app.readOutboxCountsForScope(scope);
  // When everything arrives this reads 50 rows and "50 sent, 0 left".
  return { value, written: { rows: (await countVisits()) - visitsBefore, checksum: `${sent} sent, ${pending + done} left` } };
}

/** What a loop without any of the replay's care would do. */
async function sendPlainly(): Promise<number> {
  const { app, scope } = desk;
  const { attendanceVisits } = app.staffApi!.forBusiness(scope.businessId);
  const items = await app.readOutboxForScope(scope);
  for (const { id: requestKey, payload, occurredAt: arrivedAt } of items) {
    // The first of the two commits: the entry is marked before its request goes out.
    await desk.inStore((store) => store.exec("UPDATE outbox SET state = 'sending', attempts = attempts + 1 WHERE id = ?", [requestKey]));
    const { memberId, branchId, expectedAssignmentId } = payload as Record<string, string>;
    await attendanceVisits.recordOffline({ memberId: memberId!, branchId: branchId!, expectedAssignmentId: expectedAssignmentId!, arrivedAt, requestKey });
    // The second commit removes the entry together with the local visit that stood in for it, so
    // neither can remain without the other.
    await desk.inStore((store) =>
      store.transaction(async () => {
        await store.exec("DELETE FROM outbox WHERE id = ?", [requestKey]);
        await store.exec("DELETE FROM visits WHERE id = ?", [`local:${requestKey}`]);
        await store.exec("DELETE FROM pending_local_ids WHERE table_name = 'visits' AND row_id = ?", [`local:${requestKey}`]);
      }),
    );
  }
  return items.length;
}

async function countVisits(): Promise<number> {
  return (await server.records("visits")).length;
}
