import { countEffects, readBooks } from "@/e2e/phones/books";
import { Desk } from "@/e2e/phones/desk";
import { GymServer } from "@/e2e/phones/gym-server";
import type { Phone } from "@/e2e/phones/phone";
import type { Told } from "@/e2e/phones/phone-program";
import type { OutboxKind } from "./outbox-item";

let server: GymServer;

beforeAll(async () => {
  server = await GymServer.start();
  await server.reset(20);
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
      const desk = await Desk.open(server);
      const { phone } = desk;
      const key = `${kind}-${crypto.randomUUID()}`;
      const save = await desk.plan(kind);
      const scene = { phone, path: PATHS[kind][mode] };
      if (mode === "replay") await desk.queue(key, save);

      await begin(scene);
      let told: Told | undefined;
      const meeting = mode === "live" ? desk.save(key, save).then((answer) => (told = answer)) : desk.syncCycle();
      await Promise.race([meeting, phone.whenKilled()]);
      await end?.(scene);
      phone.databaseFault = null;
      await server.clearFaults();

      await desk.restart();
      const mayTryAgain = told === "unclear" || (told === "refused" && effects === ONCE);
      if (mayTryAgain) expect(await desk.save(key, save)).toBe("recorded");
      await desk.syncCycle();

      expect(effects).toContain(countEffects(await readBooks(server), key, save));
      const refused = effects === NEVER && mode === "replay" ? ["needsAttention"] : [];
      expect((await desk.readOutbox()).map(({ state }) => state)).toEqual(refused);
      await phone.discard();
    });
  });
}
