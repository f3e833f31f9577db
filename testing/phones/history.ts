/*
 * Plays one history from a seed and reports where phones and server disagree at its end.
 * `runHistory` resets the gym, lets the clerks and the colleague begin, and then alternates
 * between `beginFault` and `takeStep`. Afterwards it takes the faults away, brings each phone up
 * to date and hands everything to the checks. A single `SeededRandom` goes through all of it, so
 * one more draw anywhere changes the rest of that seed's history. The reset concerns the whole
 * server, so two histories cannot share one at the same time.
 */
import { SeededRandom } from "@/server/calls/seeded-random";
import { readBooks } from "./books";
import { compareBooks, compareCopy, findUnseen } from "./check-history";
import { Clerk } from "./clerk";
import { Colleague } from "./colleague";
import type { GymServer } from "./gym-server";

/**
 * A random day of a gym: two phones and a colleague at the server, with saves, edits, restarts and about twenty faults.
 * When the faults have stopped, two sync cycles must bring phones and books together.
 */

const STEPS = 45;
/**
 * Over 45 steps this makes 45 × 0.45, so about 20, and remedies among the phone faults count as
 * well.
 */
const FAULTS_PER_STEP = 0.45;
const MEMBERS = 12;
/**
 * The only clerk whose access the faults end and give back; the owner keeps theirs throughout.
 */
const RECEPTION = "reception@tovrek.test";

/** Gives what was wrong at the end; nothing when all is well. `tell` hears of each step. */
export async function runHistory(seed: number, server: GymServer, tell: (line: string) => void = () => {}): Promise<string[]> {
  // The reset goes first, because it replaces the gym that the clerks and the colleague then work
  // on.
  await server.reset(MEMBERS);
  const random = new SeededRandom(seed);
  const colleague = await Colleague.begin(server, "admin@tovrek.test", random);
  const clerks: Clerk[] = [];
  try {
    // They begin one after the other, and each is in the list as soon as it is ready: if the
    // second fails to begin, the `finally` below still discards the phone of the first.
    for (const email of [RECEPTION, "owner@tovrek.test"]) clerks.push(await Clerk.begin(server, email, random, tell));
    // Read after the clerks have begun, so whatever their start changed belongs to the state that
    // later changes are measured from.
    const before = await readBooks(server);
    for (let step = 0; step < STEPS; step += 1) {
      const clerk = random.pick(clerks);
      // The fault comes before the step and concerns the same clerk, so that the step can run into
      // it.
      if (random.chance(FAULTS_PER_STEP)) await beginFault({ random, server, clerk, tell });
      await takeStep({ step, random, clerk, clerks, colleague });
    }

    await server.clearFaults();
    await server.setAccess(RECEPTION, false);
    const problems: string[] = [];
    for (const clerk of clerks) {
      Object.assign(clerk.desk.phone, { connected: true, reachable: true, requestTimeoutMs: null, clockOffsetMs: 0, databaseFault: null });
      // This comes before the restart and the sync cycles, so that it judges the phone as the
      // history left it, with only the faults taken away.
      problems.push(...(await findUnseen(clerk)));
      // Starting goes with a sync cycle of its own.
      await clerk.restart();
      await clerk.desk.syncCycle();
    }
    // Both phones must be through their cycles by now, since saves that waited in an outbox reach
    // the books only then.
    problems.push(...(await compareBooks({ server, clerks, colleague, before })));
    for (const clerk of clerks) problems.push(...(await compareCopy(server, clerk)));
    return problems;
  } finally {
    // Phones are discarded even when a step throws. The server keeps running, as it belongs to the
    // caller, who may play the next seed on it.
    for (const { desk } of clerks) await desk.phone.discard();
  }
}

type Step = { step: number; random: SeededRandom; clerk: Clerk; clerks: Clerk[]; colleague: Colleague };

/**
 * One draw decides the work. The limits add up, so a share is the gap to the limit before it, and
 * moving one limit changes two shares. A draw of 0.70 is past 0.64 but below 0.73: the clerk
 * enters a save while a sync cycle runs, which happens in 9 of 100 steps.
 */
async function takeStep({ step, random, clerk, clerks, colleague }: Step): Promise<void> {
  const choice = random.next();
  if (choice < 0.1) return colleague.work(step);
  if (choice < 0.64) return clerk.work(() => clerk.enter(step));
  if (choice < 0.73) return clerk.work(() => Promise.all([clerk.desk.syncCycle(), clerk.enter(step)]));
  if (choice < 0.86) return clerk.work(() => clerk.desk.syncCycle());
  // Both phones sync at the same time, so that their requests mix at the server.
  if (choice < 0.91) await Promise.all(clerks.map((one) => one.work(() => one.desk.syncCycle())));
  else if (choice < 0.96) await clerk.work(() => clerk.settleRefused());
  else await clerk.restart();
}

type Scene = { random: SeededRandom; server: GymServer; clerk: Clerk; tell: (line: string) => void };

const DAY_MS = 86_400_000;
/** Of the outbox; a pull writes far more of its own. */
const OUTBOX_WRITES = /outbox|pending_local_ids|^DELETE|^COMMIT/;

/**
 * Five of the sixteen entries are remedies. Five others write the same field, `databaseFault`, so
 * a new one takes the place of one that is still waiting.
 */
const PHONE_FAULTS: Record<string, (scene: Scene) => unknown> = {
  "no connection": ({ clerk }) => (clerk.desk.phone.connected = false),
  "no network": ({ clerk }) => (clerk.desk.phone.reachable = false),
  "a connection again": ({ clerk }) => Object.assign(clerk.desk.phone, { connected: true, reachable: true }),
  "answers after the time-out": ({ clerk }) => (clerk.desk.phone.requestTimeoutMs = 15),
  "patience again": ({ clerk }) => (clerk.desk.phone.requestTimeoutMs = null),
  "a clock three days off": ({ clerk, random }) => (clerk.desk.phone.clockOffsetMs = random.pick([3, -3]) * DAY_MS),
  "a clock a little ahead": ({ clerk }) => (clerk.desk.phone.clockOffsetMs = 40_000),
  "the right time": ({ clerk }) => (clerk.desk.phone.clockOffsetMs = 0),
  "a failed read": ({ clerk, random }) =>
    (clerk.desk.phone.databaseFault = { pattern: /^SELECT/, meets: { code: "SQLITE_IOERR" }, after: random.between(0, 30) }),
  "a failed write": ({ clerk, random }) =>
    (clerk.desk.phone.databaseFault = { pattern: OUTBOX_WRITES, meets: { code: "SQLITE_FULL" }, after: random.between(0, 8) }),
  "an outcome that cannot be stored": ({ clerk }) =>
    (clerk.desk.phone.databaseFault = { pattern: /state = 'done'/, meets: { code: "SQLITE_IOERR", status: 400 } }),
  "the end of the application": ({ clerk, random }) => (clerk.desk.phone.databaseFault = { pattern: /./, meets: "kill", after: random.between(0, 60) }),
  "its end in a write": ({ clerk, random }) => (clerk.desk.phone.databaseFault = { pattern: OUTBOX_WRITES, meets: "kill", after: random.between(0, 8) }),
  "the end of reception's access": ({ server }) => server.setAccess(RECEPTION, true),
  "reception's access again": ({ server }) => server.setAccess(RECEPTION, false),
  "a server that works again": ({ server }) => server.clearFaults(),
};

const PATHS = [
  "attendanceVisits.record",
  "attendanceVisits.recordOffline",
  "attendanceVisits.recordRetrospective",
  "attendanceVisits.checkOut",
  "members.create",
  "membershipPayments.report",
  "staffSync.pull",
];

/** Until somebody sees to it. */
const LASTING = 100;

const SERVER_FAULTS = [
  { kind: "no-answer" },
  { kind: "lost-answer" },
  { kind: "cut-answer" },
  { kind: "twice" },
  { kind: "page" },
  { kind: "page", status: 403 },
  { kind: "delay", ms: 25 },
  { kind: "status", status: 500 },
  { kind: "late-status", status: 500 },
  { kind: "status", status: 503 },
  { kind: "status", status: 429 },
  { kind: "status", status: 401 },
  { kind: "status", status: 500, times: LASTING },
  { kind: "status", status: 429, times: LASTING },
];

async function beginFault(scene: Scene): Promise<void> {
  const { random, server, clerk, tell } = scene;
  if (random.chance(0.5)) {
    const name = random.pick(Object.keys(PHONE_FAULTS));
    tell(`${clerk.email} meets ${name}`);
    await PHONE_FAULTS[name]!(scene);
  } else {
    // The picked entry comes last and may replace `times`: with 3 drawn, a 503 comes three times,
    // but a lasting 429 a hundred times.
    const fault = { path: random.pick(PATHS), times: random.between(1, 3), ...random.pick(SERVER_FAULTS) };
    tell(`the server meets ${JSON.stringify(fault)}`);
    await server.fail(fault);
  }
}
