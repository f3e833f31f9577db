/*
 * Plays a seeded run of staff work against a gym server and returns the contradictions it finds as
 * lines of text. History draws its steps from one random source, and each desk gathers entries
 * that say what was saved and what staff were told. An entry's key ties the three sides together:
 * it is looked up as the item's id in the outbox and as the request key in the books. Sessions
 * must be opened before a run, as it takes its cookies from them. At the end faults stop, phones
 * sync, books are compared, and only then the copies, since that last comparison empties the
 * outboxes.
 */
import type { Scope } from "@/data/local/scope-store";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { SeededRandom } from "@/server/seeds/seeded-random";
import { type Client, connect } from "@/server/testing/test-server";
import { type Books, countEffects, readBooks } from "./books";
import type { GymServer } from "./gym-server";
import { Phone, type PhoneProgram } from "./phone";
import type { DeskSave, Told } from "./phone-program";

/**
 * One random day of a gym: two phones and a colleague at the server, with saves, edits, restarts and about twenty faults.
 * When the faults have stopped, two sync cycles must bring phones and books together.
 */

const STEPS = 45;
const MEMBERS = 12;
/**
 * Each gets a desk of their own. The first is also the one whose access is ended and given back,
 * whichever desk the fault was drawn for.
 */
const PEOPLE = ["reception@tovrek.test", "owner@tovrek.test"];
/**
 * Has no phone: works straight at the server, so phone faults such as a lost connection do not
 * touch this work.
 */
const COLLEAGUE = "admin@tovrek.test";

/** What staff entered on a phone, and what they were told last. */
type Entry = { key: string; save: DeskSave; told: Told | "nothing"; wasUnclear: boolean; discarded: boolean };

/**
 * The phone outlasts its program: a restart replaces `app`, so take it from the desk each time
 * instead of keeping it.
 */
type Desk = { email: string; phone: Phone; app: PhoneProgram; scope: Scope; entries: Entry[] /** Unsent saves whose loss was announced. */; lost: number };

export type Sessions = { cookieOf: Map<string, string> };

/**
 * Signs in everyone a run needs, one after the other; runHistory looks the cookies up by email and
 * counts on finding all three.
 */
export async function openSessions(server: GymServer): Promise<Sessions> {
  const cookieOf = new Map<string, string>();
  for (const email of [...PEOPLE, COLLEAGUE]) cookieOf.set(email, await server.signIn(email));
  return { cookieOf };
}

/** Gives what was wrong at the end; nothing when all is well. `tell` hears of each step. */
export async function runHistory(seed: number, server: GymServer, { cookieOf }: Sessions, tell: (line: string) => void = () => {}): Promise<string[]> {
  await server.reset(MEMBERS);
  // Ids are read after the reset, so that they belong to the gym this run works in.
  const [gym] = await server.records<{ id: string }>("gyms");
  const accounts = await server.records<{ id: string; email: string }>("accounts");
  const colleague = connect(server.origin, { cookie: cookieOf.get(COLLEAGUE)!, "x-tovrek-business-id": gym!.id });
  const desks = PEOPLE.map((email): Desk => {
    const phone = new Phone(server, cookieOf.get(email)!);
    const scope = { accountId: accounts.find((account) => account.email === email)!.id, businessId: gym!.id };
    return { email, phone, app: phone.start(), scope, entries: [], lost: 0 };
  });
  // Phones are discarded also when a step throws.
  try {
    // Each phone needs a copy before the first step, because saves are chosen from what it shows.
    for (const { app, scope } of desks) {
      await app.openGym(scope);
      await app.syncCycle(scope);
    }
    const history = new History(new SeededRandom(seed), server, colleague, desks, tell);
    // Taken before the first step: visits and money that are already there must not count as
    // entered by somebody in this run.
    const before = await readBooks(server);
    for (let step = 0; step < STEPS; step += 1) await history.takeStep();
    await history.endFaults();
    // The list holds both desks twice, so the order is first, second, first, second. What the
    // second phone sends in its first cycle can reach the first phone in the next round.
    for (const { app, scope } of [...desks, ...desks]) await app.syncCycle(scope);
    // The order matters: compareCopies discards what is left in the outboxes, and compareBooks
    // needs those items to tell refused saves from missing ones.
    return [...(await history.compareBooks(before)), ...(await history.compareCopies())];
  } finally {
    for (const { phone } of desks) await phone.discard();
  }
}

class History {
  /**
   * One counter for phones and colleague, so that no two request keys end in the same number.
   */
  private made = 0;
  private readonly colleaguesKeys = new Set<string>();

  constructor(
    private readonly random: SeededRandom,
    private readonly server: GymServer,
    private readonly colleague: Client,
    private readonly desks: Desk[],
    private readonly tell: (line: string) => void,
  ) {}

  async takeStep(): Promise<void> {
    const { random } = this;
    const desk = random.pick(this.desks);
    const roll = random.next();
    // Does not end the step: with a roll of 0.3 the fault is set and then work meets it. 45 steps
    // × 0.45 gives about 20 faults.
    if (roll < 0.45) await this.beginFault(desk);
    if (roll > 0.9) return this.workAsColleague();
    // Drawn anew, so the kind of work does not depend on the roll above. A choice of 0.65 syncs
    // and saves at the same time, 0.72 only syncs, 0.87 syncs both phones at once, 0.97 restarts.
    const choice = random.next();
    if (choice < 0.6) await this.untilKilled(desk, () => this.enter(desk));
    else if (choice < 0.7) await this.untilKilled(desk, () => Promise.all([desk.app.syncCycle(desk.scope), this.enter(desk)]));
    else if (choice < 0.85) await this.untilKilled(desk, () => desk.app.syncCycle(desk.scope));
    else if (choice < 0.9) await Promise.all(this.desks.map((one) => this.untilKilled(one, () => one.app.syncCycle(one.scope))));
    else if (choice < 0.95) await this.untilKilled(desk, () => this.settleRefused(desk));
    else await this.restart(desk);
  }

  /** Runs work on a phone; when the application ends in the middle of it, starts it again. */
  private async untilKilled(desk: Desk, work: () => Promise<unknown>): Promise<void> {
    // Waits for the sync as well as the work, so that one still under way does not run on into the
    // next step.
    const finished = work().then(() => desk.app.whenSyncEnded(desk.scope));
    // Work on a killed program may never settle, and waiting for it alone would hang the run. An
    // error that comes before the kill still ends the run; one that comes after it is dropped.
    const wasKilled = await Promise.race([finished.then(() => false), desk.phone.whenKilled().then(() => true)]);
    if (wasKilled) await this.restart(desk);
  }

  private async restart(desk: Desk): Promise<void> {
    this.tell(`${desk.email} restarts`);
    // Must come before the new program starts: the events hang on the old one and would go with
    // it.
    this.noteLosses(desk);
    desk.phone.kill();
    // A fault still waiting to strike would otherwise hit the new program while it opens the gym.
    // Connection, clock and time-out stay as they are across a restart.
    desk.phone.databaseFault = null;
    desk.app = desk.phone.start();
    await desk.app.openGym(desk.scope);
  }

  private noteLosses(desk: Desk): void {
    // Emptying the list makes each event count once, though losses are noted at every restart and
    // again when the books are compared.
    for (const { status, discardedUnsent } of desk.app.syncEvents.splice(0)) {
      // An unknown number becomes infinity, so any number of missing saves on this desk counts as
      // announced; no number counts as 0.
      if (status === "access-revoked") desk.lost += discardedUnsent === "unknown" ? Number.POSITIVE_INFINITY : (discardedUnsent ?? 0);
    }
  }

  private async enter(desk: Desk): Promise<void> {
    const save = await this.planSave(desk);
    if (!save) return;
    this.made += 1;
    const entry: Entry = { key: `${save.kind}-${this.made}`, save, told: "nothing", wasUnclear: false, discarded: false };
    // Listed before it is sent, so that a save cut short by a kill is still checked, with
    // "nothing" as what staff were told.
    desk.entries.push(entry);
    await this.send(desk, entry);
    // Half of the unclear saves are sent again under the same key, as staff would press the button
    // twice. If both landed, compareBooks would find two effects for one key.
    if (entry.told === "unclear" && this.random.chance(0.5)) await this.send(desk, entry);
  }

  private async send(desk: Desk, entry: Entry): Promise<void> {
    entry.told = await desk.app.save(desk.scope, entry.key, entry.save);
    // `told` keeps only the last answer. After "unclear" and then "refused" this still says that
    // the first attempt may have landed.
    entry.wasUnclear ||= entry.told === "unclear";
    this.tell(`${desk.email} ${entry.key} ${JSON.stringify(entry.save)}: ${entry.told}`);
  }

  /** Chooses from what the phone shows, also members and visits that wait to be sent. */
  private async planSave({ app, scope }: Desk): Promise<DeskSave | null> {
    const { random } = this;
    const copy = await app.readCopy(scope);
    const members = (copy?.members ?? []) as { id: string; status: string }[];
    const branches = (copy?.branches ?? []) as { id: string }[];
    const open = ((copy?.visits ?? []) as { id: string; memberId: string; checkedOutAt: string | null; invalid?: boolean }[]).filter(
      (visit) => visit.checkedOutAt === null && !visit.invalid,
    );
    const active = members.filter(({ status }) => status === "active");
    // Without an active member or a branch, as when there is no copy yet, the step passes without
    // a save.
    if (active.length === 0 || branches.length === 0) return null;
    const branchId = random.pick(branches).id;
    const waiting = active.filter(({ id }) => id.startsWith("local:"));
    // Favours members who wait to be sent: with 1 waiting among 13 active, the chance to get that
    // one is 0.5 + 0.5/13, about 54%, instead of 8%.
    const memberId = random.pick(waiting.length > 0 && random.chance(0.5) ? waiting : active).id;
    const choice = random.next();
    if (choice < 0.3) return { kind: "checkIn", memberId, branchId };
    if (choice < 0.5) {
      const visit = open.length > 0 ? random.pick(open) : null;
      return visit && { kind: "checkOut", memberId: visit.memberId, visitId: visit.id };
    }
    if (choice < 0.6) {
      // Counted back from the server's time, as the phone's own clock may be three days off.
      const arrivedAt = new Date(this.server.now() - random.between(1, 90) * 60_000).toISOString();
      return { kind: "missedVisit", memberId, branchId, arrivedAt, reason: "Missed at the door" };
    }
    if (choice < 0.75) return { kind: "addMember", displayName: `New Member ${this.made}` };
    // The counter makes amounts differ: when it stands at 4, the report is for 10,000,004 and gets
    // the key cashReport-5, since enter counts up afterwards.
    return { kind: "cashReport", memberId, branchId, amountMinor: 10_000_000 + this.made };
  }

  private async settleRefused(desk: Desk): Promise<void> {
    const { random } = this;
    const refused = (await desk.app.readOutboxForScope(desk.scope)).filter(({ state }) => state === "needsAttention");
    if (refused.length === 0) return;
    const item = random.pick(refused);
    // Either call may fail under a fault that still lasts; the run goes on, and the end state is
    // what gets judged.
    if (random.chance(0.5)) await desk.app.retryOutboxEntry(desk.scope, item.id).catch(() => undefined);
    else await this.discard(desk, item).catch(() => undefined);
  }

  private async discard(desk: Desk, item: OutboxItem): Promise<void> {
    this.tell(`${desk.email} discards ${item.id}: ${item.lastError}`);
    const entry = desk.entries.find(({ key }) => key === item.id);
    // Marked before the call, so that a discard that takes effect but fails to answer does not
    // make the save count as missing.
    if (entry) entry.discarded = true;
    await desk.app.discardOutboxEntry(desk.scope, item);
  }

  private async workAsColleague(): Promise<void> {
    const { random, server, colleague } = this;
    // Read from the server and not from a phone's copy, so the colleague can change what the
    // phones have not heard of yet.
    const members = (await server.records<{ id: string; status: string }>("members")).filter(({ status }) => status === "active");
    const { branches } = { branches: await colleague.branches.list().catch(() => []) };
    const member = random.pick(members);
    const branch = random.pick(branches);
    if (!member || !branch) return;
    this.made += 1;
    const requestKey = `colleague-${this.made}`;
    // Noted before the call: a visit may be recorded although its answer fails, and compareBooks
    // must still know whose it is.
    this.colleaguesKeys.add(requestKey);
    // Below 0.3 checks in, below 0.6 checks out, below 0.8 changes a phone number, otherwise
    // archives. Archiving needs more than four active members, so with 5 one goes and with 4 none
    // does.
    const choice = random.next();
    this.tell(`the colleague works: ${choice.toFixed(2)} on ${member.id}`);
    const ignore = () => undefined;
    if (choice < 0.3) {
      const { assignmentId } = await colleague.attendanceVisits.context();
      await colleague.attendanceVisits.record({ memberId: member.id, branchId: branch.id, requestKey, expectedAssignmentId: assignmentId }).catch(ignore);
    } else if (choice < 0.6) {
      const { visits } = await readBooks(server);
      // Takes in visits that the phones entered, so a phone and the colleague may both check out
      // the same one.
      const visit = random.pick((visits as ({ memberId: string } & Books["visits"][number])[]).filter(({ checkedOutAt }) => checkedOutAt === null));
      if (visit) await colleague.attendanceVisits.checkOut({ memberId: visit.memberId, visitId: visit.id, requestKey }).catch(ignore);
    } else if (choice < 0.8) await colleague.members.update({ memberId: member.id, phone: `+9198${this.made.toString().padStart(8, "0")}` }).catch(ignore);
    else if (members.length > 4) await colleague.members.archive({ memberId: member.id }).catch(ignore);
  }

  private async beginFault({ email, phone }: Desk): Promise<void> {
    const { random, server } = this;
    // Functions, so that only the drawn one takes effect. Some entries lift a fault instead of
    // setting one; until then faults of different kinds add up on a phone.
    const faults: Record<string, () => unknown> = {
      "no connection": () => (phone.connected = false),
      "no network": () => (phone.reachable = false),
      "connected again": () => Object.assign(phone, { connected: true, reachable: true }),
      "answers after the time-out": () => (phone.requestTimeoutMs = 15),
      "patience again": () => (phone.requestTimeoutMs = null),
      "a clock three days ahead": () => (phone.clockOffsetMs = 3 * DAY),
      "a clock three days behind": () => (phone.clockOffsetMs = -3 * DAY),
      "a clock a little ahead": () => (phone.clockOffsetMs = 40_000),
      "the right time": () => (phone.clockOffsetMs = 0),
      "a failed read": () => (phone.databaseFault = { pattern: /^SELECT/, meets: { code: "SQLITE_IOERR" }, after: random.between(0, 30) }),
      "a failed write": () => (phone.databaseFault = { pattern: WRITES, meets: { code: "SQLITE_FULL" }, after: random.between(0, 8) }),
      "a failed outcome": () => (phone.databaseFault = { pattern: /state = 'done'/, meets: { status: 400, code: "SQLITE_IOERR" } }),
      "the end of the application": () => (phone.databaseFault = { pattern: /./, meets: "kill", after: random.between(0, 60) }),
      "its end in a write": () => (phone.databaseFault = { pattern: WRITES, meets: "kill", after: random.between(0, 8) }),
      "access ended": () => server.setAccess(PEOPLE[0]!, true),
      "access given back": () => server.setAccess(PEOPLE[0]!, false),
    };
    if (random.chance(0.5)) {
      const name = random.pick(Object.keys(faults));
      this.tell(`${email} meets ${name}`);
      await faults[name]!();
    } else {
      const fault = { path: random.pick(PATHS), times: random.between(1, 3), ...random.pick(SERVER_FAULTS) };
      this.tell(`the server meets ${JSON.stringify(fault)}`);
      await server.fail(fault);
    }
  }

  async endFaults(): Promise<void> {
    await this.server.clearFaults();
    await this.server.setAccess(PEOPLE[0]!, false);
    for (const desk of this.desks) {
      // Has to name every field that a phone fault sets: one left out would last into the final
      // sync cycles and show up as a false problem.
      Object.assign(desk.phone, { connected: true, reachable: true, requestTimeoutMs: null, clockOffsetMs: 0, databaseFault: null });
      await this.restart(desk);
    }
  }

  async compareBooks(before: Books): Promise<string[]> {
    const problems: string[] = [];
    const books = await readBooks(this.server);
    const entries = this.desks.flatMap((desk) => desk.entries);
    for (const desk of this.desks) {
      this.noteLosses(desk);
      const waiting = await desk.app.readOutboxForScope(desk.scope);
      const refused = new Set(waiting.filter(({ state }) => state === "needsAttention").map(({ id }) => id));
      // After the final cycles an item may remain only if it needs a decision by staff; any other
      // state means that it was not sent.
      for (const item of waiting) if (!refused.has(item.id)) problems.push(`${item.id} is stuck: ${item.state}`);
      let missing = 0;
      for (const { key, save, told, wasUnclear, discarded } of desk.entries) {
        const effects = countEffects(books, key, save);
        if (effects > 1) problems.push(`${key} stands in the books ${effects} times`);
        // A check-out without effect is counted as missing even if staff heard "recorded", and the
        // checks on refusals below do not apply to it.
        if (save.kind === "checkOut") {
          if ((told === "kept" || told === "recorded") && effects === 0 && !refused.has(key) && !discarded) missing += 1;
          continue;
        }
        // The retry stands last because it changes the outbox: it runs only for a refused key that
        // does have a record.
        if (refused.has(key) && effects > 0 && !(await this.isSettledByRetry(desk, key))) problems.push(`${key} counts as refused but stands in the books`);
        // After an unclear attempt a refusal proves nothing, as the earlier attempt may be the one
        // in the books.
        if (told === "refused" && !wasUnclear && effects > 0) problems.push(`staff were told that ${key} was refused, but it stands in the books`);
        if (told === "recorded" && effects === 0) problems.push(`staff were told that ${key} was recorded, but it is missing`);
        if (told === "kept" && effects === 0 && !refused.has(key) && !discarded) missing += 1;
      }
      // Two missing with two announced is in order, three with two is not.
      if (missing > desk.lost) problems.push(`${desk.email}: ${missing} kept saves are missing, the loss of ${desk.lost} was announced`);
    }
    for (const visit of books.visits) {
      if (visit.checkedOutAt !== null && visit.checkedOutAt < visit.arrivedAt) problems.push(`visit ${visit.requestKey} ended before it began`);
      const isKnown = this.colleaguesKeys.has(visit.requestKey) || entries.some(({ key }) => key === visit.requestKey);
      if (!isKnown && !before.visits.some(({ id }) => id === visit.id)) problems.push(`nobody entered visit ${visit.requestKey}`);
    }
    // Counts each report once, however often it was booked. If one of 10,000,004 landed twice,
    // 20,000,008 would be booked against 10,000,004 entered, and the sums differ.
    const entered = entries.reduce((sum, { key, save }) => sum + (save.kind === "cashReport" && countEffects(books, key, save) > 0 ? save.amountMinor : 0), 0);
    const booked = sumOf(books) - sumOf(before);
    if (booked !== entered) problems.push(`the books hold ${booked} of new money, ${entered} was entered`);
    return problems;
  }

  /** A save that landed unseen may be refused later, for access that has ended since: its key still finds the record. */
  private async isSettledByRetry({ app, scope }: Desk, key: string): Promise<boolean> {
    await app.retryOutboxEntry(scope, key);
    // Settled means that the item has left the outbox; one refused again is still there.
    return !(await app.readOutboxForScope(scope)).some(({ id }) => id === key);
  }

  /** With nothing left to decide, a phone must hold what a new one would get. */
  async compareCopies(): Promise<string[]> {
    const problems: string[] = [];
    for (const desk of this.desks) {
      for (const item of await desk.app.readOutboxForScope(desk.scope)) await this.discard(desk, item);
      await desk.app.syncCycle(desk.scope);
      // The same cookie gives the same account, so both copies should show what this person may
      // see.
      const fresh = new Phone(this.server, desk.phone.cookie);
      const app = fresh.start();
      await app.openGym(desk.scope);
      await app.syncCycle(desk.scope);
      const [held, sent] = [await desk.app.readCopy(desk.scope), await app.readCopy(desk.scope)];
      // The permissions of an earlier assignment stay, and no longer count.
      const current = JSON.stringify(sent?.my_permissions?.[0]);
      // Without this the leftover rows would make the table differ from that of the new phone.
      if (held) held.my_permissions = held.my_permissions!.filter((permissions) => JSON.stringify(permissions) === current);
      for (const table of Object.keys(sent ?? {})) {
        if (JSON.stringify(held?.[table]) === JSON.stringify(sent![table])) continue;
        // Rows are compared place by place, so another order counts as a difference too. When the
        // phone only holds extra rows at the end, none is found and the message ends in
        // "undefined".
        const difference = sent![table]!.find((row, index) => JSON.stringify(row) !== JSON.stringify(held?.[table]?.[index]));
        problems.push(`${desk.email} holds other ${table} than the server sends, such as ${JSON.stringify(difference)?.slice(0, 400)}`);
      }
      await fresh.discard();
    }
    return problems;
  }
}

/**
 * This and the constants below may stand after the class, as they are read only when its methods
 * run.
 */
const DAY = 86_400_000;

/** Of the outbox; a pull writes far more of its own. */
const WRITES = /(outbox|pending_local_ids|^COMMIT)/;

const PATHS = [
  "attendanceVisits.record",
  "attendanceVisits.recordOffline",
  "attendanceVisits.recordRetrospective",
  "attendanceVisits.checkOut",
  "members.create",
  "membershipPayments.report",
  "staffSync.pull",
];

/**
 * Spread last into the fault that beginFault builds, so a `path` or `times` given here would
 * override the drawn one.
 */
const SERVER_FAULTS = [
  { kind: "no-answer" },
  { kind: "lost-answer" },
  { kind: "cut-answer" },
  { kind: "twice" },
  { kind: "page" },
  { kind: "delay", ms: 25 },
  { kind: "status", status: 500 },
  { kind: "late-status", status: 500 },
  { kind: "status", status: 503 },
  { kind: "status", status: 429 },
  { kind: "status", status: 401 },
];

/**
 * The starting 0 makes books without reports add up to 0; without it `reduce` would throw on the
 * empty list.
 */
function sumOf({ reports }: Books): number {
  return reports.reduce((sum, { amountMinor }) => sum + amountMinor, 0);
}
