import type { ApiClient } from "@/api/staff-api";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import type { SeededRandom } from "@/server/calls/seeded-random";
import type { Notebook, Told as ToldOfErrand, Trace, Worker } from "@/testing/errands/errand";
import type { ErrandName } from "@/testing/errands/errands";
import { Desk } from "./desk";
import type { GymServer } from "./gym-server";
import { noted } from "./open-waits";
import type { DeskSave, Told } from "./phone-program";

/** What was entered on a phone, and what its screen said last; "nothing" when the application ended before. */
export type Entry = {
  key: string;
  save: DeskSave;
  told: Told | "nothing";
  wasUnclear: boolean;
  isDiscarded: boolean;
  /** Made before the phone announced a loss. */
  mayBeLost: boolean;
};

/** What somebody set out to do, and what they were told last; null when the application ended before. */
type ErrandEntry = { toldAt: number; trace: Trace; told: ToldOfErrand | null; wasUnclear: boolean };

type ShownVisit = { id: string; memberId: string; checkedOutAt: string | null; invalid?: boolean };

/** Somebody who works at a phone and remembers what was entered there. */
export class Clerk {
  readonly entries: Entry[] = [];
  /** By the mark that each save carries. */
  readonly errands = new Map<string, ErrandEntry>();
  /** Unsent saves whose loss the phone has announced. */
  announcedLoss = 0;
  /** The most requests to which a 429 came during one piece of work. */
  mostTurnedAway = 0;

  /** The gym's server, as this phone calls it. */
  get api(): ApiClient {
    const { app, scope } = this.desk;
    return app.staffApi!.forBusiness(scope.businessId);
  }

  private constructor(
    readonly email: string,
    readonly desk: Desk,
    private readonly random: SeededRandom,
    private readonly tell: (line: string) => void,
  ) {}

  static async begin(server: GymServer, email: string, random: SeededRandom, tell: (line: string) => void): Promise<Clerk> {
    return new Clerk(email, await Desk.open(server, email), random, tell);
  }

  /** Does work on the phone; should the application end in the middle of it, starts it again. */
  async work(task: () => Promise<unknown>): Promise<void> {
    const { app, phone, scope } = this.desk;
    phone.turnedAway = 0;
    const finished = task().then(() => app.whenSyncEnded(scope));
    const wasKilled = await Promise.race([finished.then(() => false), phone.whenKilled().then(() => true)]);
    if (wasKilled) await this.restart();
    this.noteLosses();
    this.mostTurnedAway = Math.max(this.mostTurnedAway, phone.turnedAway);
  }

  async restart(): Promise<void> {
    this.tell(`${this.email} restarts`);
    this.noteLosses();
    // The application held their requests in its memory.
    for (const entry of this.errands.values()) if (entry.told === "unclear") entry.told = "given up";
    this.desk.phone.databaseFault = null;
    await this.desk.restart();
  }

  noteLosses(): void {
    for (const { discardedUnsent } of this.desk.app.syncEvents.splice(0)) {
      if (!discardedUnsent) continue;
      this.announcedLoss += discardedUnsent === "unknown" ? Number.POSITIVE_INFINITY : discardedUnsent;
      for (const entry of this.entries) entry.mayBeLost = true;
    }
  }

  async enter(number: number): Promise<void> {
    const save = await this.choose(number);
    if (!save) return;
    const entry: Entry = { key: `${save.kind}-${number}`, save, told: "nothing", wasUnclear: false, isDiscarded: false, mayBeLost: false };
    this.entries.push(entry);
    await this.send(entry);
    if (entry.told === "unclear" && this.random.chance(0.5)) await this.send(entry);
  }

  async runErrand(name: ErrandName, number: number, meanwhile: Worker["meanwhile"] = async () => {}): Promise<void> {
    await noted(`${this.email} to do ${name}`, () => this.desk.app.runErrand(name, { ...this.errandOf(number), meanwhile }));
  }

  async settleErrands(): Promise<void> {
    await this.desk.app.settleErrands({ ...this.errandOf(0), meanwhile: async () => {} });
  }

  private errandOf(number: number) {
    const role = this.email.split("@")[0] as "owner";
    const notebook: Notebook = {
      begins: (mark, trace) => void this.errands.set(mark, { toldAt: performance.now(), trace, told: null, wasUnclear: false }),
      told: (mark, told, words) => {
        const entry = this.errands.get(mark)!;
        entry.told = told;
        entry.toldAt = performance.now();
        entry.wasUnclear ||= told === "unclear";
        this.tell(`${this.email} ${mark} ${JSON.stringify(entry.trace)}: ${told}${words ? ` (${words})` : ""}`);
      },
    };
    return { context: { ...this.desk.scope, businessName: "The gym", role, grants: [] }, number, seed: this.random.between(1, 1_000_000_000), notebook };
  }

  private async send(entry: Entry): Promise<void> {
    entry.told = await this.desk.save(entry.key, entry.save);
    entry.wasUnclear ||= entry.told === "unclear";
    this.tell(`${this.email} ${entry.key} ${JSON.stringify(entry.save)}: ${entry.told}`);
  }

  /** Chooses from what the phone shows, also members and visits that wait to be sent. */
  private async choose(number: number): Promise<DeskSave | null> {
    const { random, desk } = this;
    const copy = await desk.app.readCopy(desk.scope);
    const members = ((copy?.members ?? []) as { id: string; status: string }[]).filter(({ status }) => status === "active");
    const branches = (copy?.branches ?? []) as { id: string }[];
    if (members.length === 0 || branches.length === 0) return null;
    const branchId = random.pick(branches).id;
    const waiting = members.filter(({ id }) => id.startsWith("local:"));
    const memberId = random.pick(waiting.length > 0 && random.chance(0.5) ? waiting : members).id;

    const choice = random.next();
    if (choice < 0.3) return { kind: "checkIn", memberId, branchId };
    if (choice < 0.5) {
      const open = ((copy?.visits ?? []) as ShownVisit[]).filter(({ checkedOutAt, invalid }) => checkedOutAt === null && !invalid);
      const visit = open.length > 0 ? random.pick(open) : null;
      return visit && { kind: "checkOut", memberId: visit.memberId, visitId: visit.id };
    }
    if (choice < 0.6) {
      const arrivedAt = new Date(desk.phone.now() - random.between(1, 90) * 60_000).toISOString();
      return { kind: "missedVisit", memberId, branchId, arrivedAt, reason: "Missed at the door" };
    }
    if (choice < 0.75) return { kind: "addMember", displayName: `New Member ${number}` };
    return { kind: "cashReport", memberId, branchId, amountMinor: 10_000_000 + number };
  }

  /** Retries or discards one of the refused saves. */
  async settleRefused(): Promise<void> {
    const { random, desk } = this;
    const refused = (await desk.readOutbox()).filter(({ state }) => state === "needsAttention");
    if (refused.length === 0) return;
    const item = random.pick(refused);
    await (random.chance(0.5) ? desk.app.retryOutboxEntry(desk.scope, item.id) : this.discard(item)).catch(() => undefined);
  }

  async discard(item: OutboxItem): Promise<void> {
    this.tell(`${this.email} discards ${item.id}: ${item.lastError}`);
    const entry = this.entries.find(({ key }) => key === item.id);
    if (entry) entry.isDiscarded = true;
    await this.desk.app.discardOutboxEntry(this.desk.scope, item);
  }
}
