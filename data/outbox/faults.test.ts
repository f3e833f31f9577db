/*
 * Plays each fault against each kind of save, once while the save is made live and once while it
 * is replayed from the outbox. A case prepares the save, starts the fault, lets the two meet, ends
 * the fault, restarts the phone, tries again where staff were told to, and syncs. Then the
 * server's books, the outbox and the phone's own rows must agree with the ending that the table
 * names. The server is shared by all cases, so each save has a random key by which its effects are
 * counted.
 */
import { OUTBOX_KINDS, type OutboxKind } from "@/data/outbox/kinds/offline-kinds";
import { countEffects, readBooks } from "@/testing/phones/books";
import { Desk } from "@/testing/phones/desk";
import { GymServer } from "@/testing/phones/gym-server";
import type { Phone } from "@/testing/phones/phone";
import type { DeskSave, Told } from "@/testing/phones/phone-program";
import { isLocalOptimisticId, localOptimisticId } from "./local-rows";

let server: GymServer;

beforeAll(async () => {
  server = await GymServer.start();
  await server.reset(20);
});
afterAll(() => server.stop());

/**
 * A check-in is recorded by one procedure live and by another in the replay, so a fault has to be
 * set on the path of the mode. The record type demands an entry for each kind.
 */
const PATHS: Record<OutboxKind, Record<Mode, string>> = {
  checkIn: { live: "attendanceVisits.record", replay: "attendanceVisits.recordOffline" },
  checkOut: { live: "attendanceVisits.checkOut", replay: "attendanceVisits.checkOut" },
  missedVisit: { live: "attendanceVisits.recordRetrospective", replay: "attendanceVisits.recordRetrospective" },
  addMember: { live: "members.create", replay: "members.create" },
  cashReport: { live: "membershipPayments.report", replay: "membershipPayments.report" },
};

type Mode = "live" | "replay";

type Scene = { phone: Phone; path: string; mode: Mode };

/**
 * What became of a save when the fault has passed:
 * - booked: it stands in the books once, after a retry where staff were told to make one
 * - refused: it is not there, and staff were told so
 * - lost: it went with the phone's copy, and that was announced
 * - never made: the application ended before it could tell or keep anything
 */
type Ending = "booked" | "refused" | "lost" | "never made";

/**
 * In the replay an entry of `replayOf` for the kind comes first, then the ending of the mode, then
 * "booked".
 */
type Fault = {
  fault: string;
  begin: (scene: Scene) => unknown;
  end?: (scene: Scene) => unknown;
  /** "booked" unless said otherwise. */
  live?: Ending;
  replay?: Ending;
  /** Where one kind ends differently in the replay. */
  replayOf?: Partial<Record<OutboxKind, Ending>>;
};

const EMAIL = "owner@tovrek.test";
const DAY_MS = 86_400_000;

/**
 * Has no `end`: the test itself clears the server's faults after the meeting.
 */
const atServer = (kind: string, more: object = {}) => ({ begin: ({ path }: Scene) => server.fail({ path, kind, ...more }) });

/** The live save gets no answer, so that the phone has an outcome to store. */
const inDatabase = (pattern: RegExp, meets: object | "kill") => ({
  // In the replay the phone must reach the server, as there is no outcome to store otherwise. The
  // fault is expected to have cleared itself once a statement matched, so `end` restores only the
  // network.
  begin: ({ phone, mode }: Scene) => Object.assign(phone, { reachable: mode === "replay", databaseFault: { pattern, meets } }),
  end: ({ phone }: Scene) => (phone.reachable = true),
});

/** The phone's clock alone: a check-out that waits is then not sent, for the day seems to be another one. */
const withClock = (offsetMs: number) => ({
  begin: ({ phone }: Scene) => (phone.clockOffsetMs = offsetMs),
  end: ({ phone }: Scene) => (phone.clockOffsetMs = 0),
  replayOf: { checkOut: "refused" } as const,
});

const FAULTS: Fault[] = [
  { fault: "no network", begin: ({ phone }) => (phone.reachable = false), end: ({ phone }) => (phone.reachable = true) },
  { fault: "a refusal", ...atServer("status", { status: 409, error: "not entitled at arrival" }), live: "refused", replay: "refused" },
  { fault: "a request cut before the server reads it", ...atServer("no-answer") },
  { fault: "a lost answer", ...atServer("lost-answer") },
  { fault: "an answer cut in the middle", ...atServer("cut-answer") },
  {
    fault: "an answer after the time-out",
    // The phone gives up after 40 ms while the server answers after 80, so the save may be booked
    // although the phone never hears of it.
    begin: async ({ phone, path }) => {
      phone.requestTimeoutMs = 40;
      await server.fail({ path, kind: "delay", ms: 80 });
    },
    end: ({ phone }) => (phone.requestTimeoutMs = null),
  },
  { fault: "a request that arrives twice", ...atServer("twice") },
  { fault: "a network's sign-in page", ...atServer("page") },
  { fault: "a network that answers everything with an empty record", ...atServer("blank") },
  { fault: "a 500 before the save", ...atServer("status", { status: 500 }) },
  { fault: "a 500 after the save", ...atServer("late-status", { status: 500 }) },
  { fault: "a 503", ...atServer("status", { status: 503 }) },
  { fault: "a 429", ...atServer("status", { status: 429 }) },
  { fault: "a 401", ...atServer("status", { status: 401 }) },
  { fault: "the end of access to the gym", begin: () => server.setAccess(EMAIL, true), end: () => server.setAccess(EMAIL, false), replay: "lost" },
  { fault: "a clock three days ahead", ...withClock(3 * DAY_MS) },
  { fault: "a clock three days behind", ...withClock(-3 * DAY_MS) },
  { fault: "a database that cannot store the outcome", ...inDatabase(/INSERT INTO outbox|state = 'done'/, { code: "SQLITE_FULL" }) },
  { fault: "a database that cannot commit", ...inDatabase(/^COMMIT/, { code: "SQLITE_IOERR", status: 400 }) },
  {
    fault: "the end of the application while it stores the outcome",
    ...inDatabase(/INSERT INTO pending_local_ids|DELETE FROM/, "kill"),
    live: "never made",
  },
];

for (const mode of ["live", "replay"] as const) {
  describe(mode === "live" ? "a live save meets" : "the replay of a save meets", () => {
    // Pairs each fault with each kind and settles the ending here. A clock that is off, for
    // example, gives "refused" for a replayed check-out and "booked" for the other kinds.
    const cases = FAULTS.flatMap(({ replayOf, ...fault }) =>
      OUTBOX_KINDS.map((kind) => ({ ...fault, kind, ending: (mode === "replay" && replayOf?.[kind]) || fault[mode] || "booked" })),
    );
    test.each(cases)("$fault: $kind", async ({ kind, begin, end, ending }) => {
      const desk = await Desk.open(server, EMAIL);
      const { phone } = desk;
      const key = `${kind}-${crypto.randomUUID()}`;
      // Planning and queueing come before the fault begins, so that only the save or its replay
      // can meet it.
      const save = await desk.plan(kind);
      const scene = { phone, path: PATHS[kind][mode], mode };
      if (mode === "replay") await desk.queue(key, save);

      await begin(scene);
      let told: Told | undefined;
      const meeting = mode === "live" ? desk.save(key, save).then((answer) => (told = answer)) : desk.syncCycle();
      // A killed application may never settle its promise, so the kill ends the wait too. `told`
      // then stays undefined, as staff have heard nothing.
      await Promise.race([meeting, phone.whenKilled()]);
      await end?.(scene);
      // On a busy machine the time-out may pass before the server reads the request.
      const notMet = (await server.clearFaults()).filter(({ kind: fault }) => fault !== "delay");
      // A fault that nobody met would let the case pass without testing anything, so what is left
      // on the server or in the database fails it.
      expect({ notMet, inDatabase: phone.databaseFault }).toEqual({ notMet: [], inDatabase: null });
      const lost = desk.app.syncEvents.reduce((sum, { discardedUnsent }) => sum + Number(discardedUnsent ?? 0), 0);

      const readEffects = async () => countEffects(await readBooks(server), key, save);
      // Checked before any retry: whoever is told "refused" may act on it at once, so the books
      // must not hold the save at that moment.
      if (told === "refused") expect(await readEffects()).toBe(0);

      await desk.restart();
      // An unclear answer invites another try. So does a refusal that passes with the fault, but
      // not a lasting one such as the 409, whose ending is "refused".
      const mayTryAgain = told === "unclear" || (told === "refused" && ending === "booked");
      // Uses the same key, so a save that the server had already booked must not be booked again.
      if (mayTryAgain) expect(await desk.save(key, save)).toBe("recorded");
      await desk.syncCycle();

      // The count is compared and not just its presence: a save booked twice gives 2 and fails.
      expect({ booked: await readEffects(), lost }).toEqual({ booked: Number(ending === "booked"), lost: Number(ending === "lost") });
      // Staff hear of a live refusal at once, so nothing is kept. A refusal in the replay comes
      // when nobody may be looking, so the save stays in the outbox for them.
      const waits = ending === "refused" && mode === "replay";
      expect((await desk.readOutbox()).map(({ state }) => state)).toEqual(waits ? ["needsAttention"] : []);
      // Gathers the rows with a local id from all tables of the copy. Once a save is settled its
      // own row must be gone, or it would stand beside the server's.
      const ownRows = Object.values((await desk.app.readCopy(desk.scope))!).flatMap((rows) =>
        (rows as { id: string }[]).filter(({ id }) => isLocalOptimisticId(id)),
      );
      // A refused replay keeps the row under the id made from its key; for a check-out no such row
      // is expected.
      expect(ownRows.map(({ id }) => id)).toEqual(waits && kind !== "checkOut" ? [localOptimisticId(key)] : []);
      await phone.discard();
    });
  });
}

test.each(OUTBOX_KINDS)("a save over which the server always fails holds up the others four times, then no more: %s", async (kind) => {
  const desk = await Desk.open(server, EMAIL);
  const waiting: [key: string, save: DeskSave][] = [];
  // The second save is of another kind and so takes another path, which the fault does not touch.
  for (const each of [kind, kind === "addMember" ? "cashReport" : "addMember"] as const) waiting.push([crypto.randomUUID(), await desk.plan(each)]);
  for (const [key, save] of waiting) await desk.queue(key, save);
  await server.fail({ path: PATHS[kind].replay, kind: "status", status: 500, times: 99 });
  const sent = [];
  for (let run = 0; run < 6; run += 1) sent.push((await desk.app.triggerOutboxReplay(desk.scope)).sent);
  // Four runs stop at the failing save, which was queued first. The fifth passes it by and sends
  // the other, and the sixth finds nothing more that it can send.
  expect(sent).toEqual([0, 0, 0, 0, 1, 0]);

  await server.clearFaults();
  await desk.syncCycle();
  const books = await readBooks(server);
  // Being passed by is not being given up: once the server works again, the first save is booked
  // too.
  expect(waiting.map(([key, save]) => countEffects(books, key, save))).toEqual([1, 1]);
  expect(await desk.readOutbox()).toEqual([]);
  await desk.phone.discard();
});
