import type { Scope } from "@/data/local/scope-store";
import { countEffects, readBooks } from "@/e2e/phones/books";
import { GymServer } from "@/e2e/phones/gym-server";
import { Phone, type PhoneProgram } from "@/e2e/phones/phone";
import type { DeskSave, LocalCopy, Told } from "@/e2e/phones/phone-program";
import type { OutboxKind } from "./outbox-item";

const EMAIL = "owner@tovrek.test";

let server: GymServer;
let cookie: string;
let scope: Scope;

beforeAll(async () => {
  server = await GymServer.start();
  cookie = await server.signIn(EMAIL);
  await server.reset(20);
  const [gym] = await server.records<{ id: string }>("gyms");
  const account = (await server.records<{ id: string; email: string }>("accounts")).find(({ email }) => email === EMAIL);
  scope = { accountId: account!.id, businessId: gym!.id };
});
afterAll(() => server.stop());

const PATHS: Record<OutboxKind, { live: string; replay: string }> = {
  checkIn: { live: "attendanceVisits.record", replay: "attendanceVisits.recordOffline" },
  checkOut: { live: "attendanceVisits.checkOut", replay: "attendanceVisits.checkOut" },
  missedVisit: { live: "attendanceVisits.recordRetrospective", replay: "attendanceVisits.recordRetrospective" },
  addMember: { live: "members.create", replay: "members.create" },
  cashReport: { live: "membershipPayments.report", replay: "membershipPayments.report" },
};

type Scene = { phone: Phone; path: string };

type Fault = {
  fault: string;
  begin: (scene: Scene) => unknown;
  end?: (scene: Scene) => unknown;
  /** How often the save stands in the books at the end; once unless said otherwise. */
  live?: number[];
  replay?: number[];
};

const atServer = (kind: string, more: object = {}) => ({ begin: ({ path }: Scene) => server.fail({ path, kind, ...more }) });
const ONCE = [1];
const NEVER = [0];
/** Staff were told nothing. */
const AT_MOST_ONCE = [0, 1];

const FAULTS: Fault[] = [
  { fault: "no network", begin: ({ phone }) => (phone.reachable = false), end: ({ phone }) => (phone.reachable = true) },
  { fault: "a refusal", ...atServer("status", { status: 409, error: "not entitled at arrival" }), live: NEVER, replay: NEVER },
  { fault: "a request cut before the server reads it", ...atServer("no-answer") },
  { fault: "a lost answer", ...atServer("lost-answer") },
  { fault: "an answer cut in the middle", ...atServer("cut-answer") },
  {
    fault: "an answer after the time-out",
    begin: async ({ phone, path }) => {
      phone.requestTimeoutMs = 40;
      await server.fail({ path, kind: "delay", ms: 80 });
    },
    end: ({ phone }) => (phone.requestTimeoutMs = null),
  },
  { fault: "a request that arrives twice", ...atServer("twice") },
  { fault: "a network's sign-in page", ...atServer("page") },
  { fault: "a 500 before the save", ...atServer("status", { status: 500 }) },
  { fault: "a 500 after the save", ...atServer("late-status", { status: 500 }) },
  { fault: "a 503", ...atServer("status", { status: 503 }) },
  { fault: "a 429", ...atServer("status", { status: 429 }) },
  { fault: "a 401", ...atServer("status", { status: 401 }) },
  {
    fault: "a database that cannot store the outcome",
    begin: ({ phone }) => (phone.databaseFault = { pattern: /INSERT INTO outbox|state = 'done'/, meets: { code: "SQLITE_FULL" } }),
  },
  {
    fault: "a database that cannot commit",
    begin: ({ phone }) => (phone.databaseFault = { pattern: /^COMMIT/, meets: { code: "SQLITE_IOERR", status: 400 } }),
  },
  {
    fault: "the end of the application while it stores the outcome",
    begin: ({ phone }) => (phone.databaseFault = { pattern: /INSERT INTO pending_local_ids|state = 'done'/, meets: "kill" }),
    live: AT_MOST_ONCE,
  },
];

for (const mode of ["live", "replay"] as const) {
  describe(mode === "live" ? "a live save meets" : "the replay of a save meets", () => {
    const cases = FAULTS.flatMap((fault) => (Object.keys(PATHS) as OutboxKind[]).map((kind) => ({ ...fault, kind })));
    test.each(cases)("$fault: $kind", async ({ kind, begin, end, [mode]: effects = ONCE }) => {
      const phone = new Phone(server, cookie);
      let app = await open(phone);
      const key = `${kind}-${crypto.randomUUID()}`;
      const save = await planSave(app, kind);
      const scene = { phone, path: PATHS[kind][mode] };

      let told: Told | undefined;
      if (mode === "replay") {
        phone.connected = false;
        told = await app.save(scope, key, save);
        expect(told).toBe("kept");
        phone.connected = true;
      }
      await begin(scene);
      const meeting = mode === "live" ? app.save(scope, key, save).then((answer) => (told = answer)) : app.syncCycle(scope);
      await Promise.race([meeting, phone.whenKilled()]);
      await end?.(scene);
      phone.databaseFault = null;
      await server.clearFaults();

      phone.kill();
      app = await open(phone);
      const mayTryAgain = told === "unclear" || (told === "refused" && effects === ONCE);
      if (mayTryAgain) expect(await app.save(scope, key, save)).toBe("recorded");
      await app.syncCycle(scope);

      expect(effects).toContain(countEffects(await readBooks(server), key, save));
      const refused = effects === NEVER && mode === "replay" ? 1 : 0;
      expect(await app.readOutboxCountsForScope(scope)).toMatchObject({ pending: 0, sending: 0, needsAttention: refused });
      await phone.discard();
    });
  });
}

/** Starts the application, as after its end. */
async function open(phone: Phone): Promise<PhoneProgram> {
  const app = phone.start();
  await app.openGym(scope);
  await app.syncCycle(scope);
  return app;
}

let saves = 0;

async function planSave(app: PhoneProgram, kind: OutboxKind): Promise<DeskSave> {
  saves += 1;
  const { members, branches } = (await app.readCopy(scope)) as LocalCopy & { members: { id: string; status: string }[]; branches: { id: string }[] };
  const memberId = members.filter(({ status }) => status === "active")[saves % 10]!.id;
  const branchId = branches[0]!.id;
  switch (kind) {
    case "checkIn":
      return { kind, memberId, branchId };
    case "checkOut": {
      const key = `open-${saves}`;
      await app.save(scope, key, { kind: "checkIn", memberId, branchId });
      await app.syncCycle(scope);
      const [visit] = (await server.records<{ id: string; requestKey: string }>("visits")).filter(({ requestKey }) => requestKey === key);
      return { kind, memberId, visitId: visit!.id };
    }
    case "missedVisit":
      return { kind, memberId, branchId, arrivedAt: new Date(server.now() - 3_600_000).toISOString(), reason: `Missed at the door ${saves}` };
    case "addMember":
      return { kind, displayName: `New Member ${saves}` };
    case "cashReport":
      return { kind, memberId, branchId, amountMinor: 100_000 + saves };
  }
}
