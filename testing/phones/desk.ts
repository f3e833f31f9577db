import type { Scope } from "@/data/local/scopes/scope-store";
import type { PullStore } from "@/data/local/staff-db";
import type { OutboxKind } from "@/data/outbox/kinds/offline-kinds";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import type { GymServer } from "./gym-server";
import { Phone, type PhoneProgram } from "./phone";
import type { DeskSave, Told } from "./phone-program";

let saves = 0;

/** A phone at the front desk of the sample gym, with the whole gym on it. */
export class Desk {
  private constructor(
    readonly phone: Phone,
    readonly scope: Scope,
    /** The application as it runs now. */
    public app: PhoneProgram,
  ) {}

  static async open(server: GymServer, email = "owner@tovrek.test"): Promise<Desk> {
    const [gym] = await server.records<{ id: string }>("gyms");
    const account = (await server.records<{ id: string; email: string }>("accounts")).find((one) => one.email === email);
    const phone = new Phone(server, await server.signIn(email));
    const desk = new Desk(phone, { accountId: account!.id, businessId: gym!.id }, phone.start());
    await desk.openGym();
    return desk;
  }

  /** Ends the application wherever it stands, and starts it on what it has stored. */
  async restart(): Promise<void> {
    this.phone.kill();
    this.app = this.phone.start();
    await this.openGym();
  }

  save(key: string, wanted: DeskSave): Promise<Told> {
    return this.app.save(this.scope, key, wanted);
  }

  /** Saves without a connection, so that the save waits on the phone. */
  async queue(key: string, wanted: DeskSave): Promise<void> {
    this.phone.connected = false;
    const told = await this.save(key, wanted);
    this.phone.connected = true;
    if (told !== "kept") throw new Error(`${key} was not queued but ${told}.`);
  }

  syncCycle(): Promise<void> {
    return this.app.syncCycle(this.scope);
  }

  readOutbox(): Promise<OutboxItem[]> {
    return this.app.readOutboxForScope(this.scope);
  }

  /** A save of this kind that no other resembles. */
  async plan(kind: OutboxKind): Promise<DeskSave> {
    saves += 1;
    const { members, branches } = (await this.app.readCopy(this.scope)) as { members: { id: string; status: string }[]; branches: { id: string }[] };
    const active = members.filter(({ status }) => status === "active");
    const memberId = active[saves % active.length]!.id;
    const branchId = branches[0]!.id;
    switch (kind) {
      case "checkIn":
        return { kind, memberId, branchId };
      case "checkOut":
        return { kind, memberId, visitId: await this.checkIn(memberId, branchId) };
      case "missedVisit":
        return { kind, memberId, branchId, arrivedAt: new Date(this.phone.now() - 3_600_000).toISOString(), reason: `Missed at the door ${saves}` };
      case "addMember":
        return { kind, displayName: `New Member ${saves}` };
      case "cashReport":
        return { kind, memberId, branchId, amountMinor: 10_000_000 + saves };
    }
  }

  /** Gives the id of the new visit. */
  private async checkIn(memberId: string, branchId: string): Promise<string> {
    const key = `visit-${saves}`;
    await this.save(key, { kind: "checkIn", memberId, branchId });
    await this.syncCycle();
    const { visits } = (await this.app.readCopy(this.scope)) as { visits: { id: string; requestKey?: string }[] };
    return visits.find(({ requestKey }) => requestKey === key)!.id;
  }

  /** Works on the gym's database on the phone; a failure reaches the caller. */
  inStore<Result>(work: (store: PullStore) => Promise<Result>): Promise<Result> {
    return this.app.workInStore(this.scope, work);
  }

  private async openGym(): Promise<void> {
    await this.app.openGym(this.scope);
    await this.app.syncCycle(this.scope);
  }
}
