/*
 * Makes a random trial go wrong and puts it right again. Each call of `beginFault` brings one
 * fault: half the time an entry of `PHONE_FAULTS`, which mostly sets a field of the clerk's phone,
 * otherwise a fault that the server is told to make on one path. All choices come from the scene's
 * `SeededRandom`, so another order or number of draws changes what a seed plays. `endFaults`
 * clears both sides and sees that each application runs before results are compared.
 */
import type { SeededRandom } from "@/server/calls/seeded-random";
import type { Clerk } from "./clerk";
import type { GymServer } from "./gym-server";

export const RECEPTION = "reception@tovrek.test";

type Scene = {
  random: SeededRandom;
  server: GymServer;
  clerk: Clerk;
  /** The procedures that may go wrong. */
  paths: readonly string[];
  tell: (line: string) => void;
};

const DAY_MS = 86_400_000;
/** What the outbox writes; a pull writes far more of its own. */
const OUTBOX_WRITES = /outbox|pending_local_ids|^DELETE|^COMMIT/;

/**
 * Faults and their remedies stand side by side, so a phone may also recover in the middle of a
 * trial. The name is picked by its position among the keys, so a new or moved entry changes what
 * known seeds play.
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

/**
 * For use as a scene's `paths`. None of them is in `WITHOUT_KEY`, so each can meet every server
 * fault.
 */
export const DESK_PATHS = [
  "attendanceVisits.record",
  "attendanceVisits.recordOffline",
  "attendanceVisits.recordRetrospective",
  "attendanceVisits.checkOut",
  "members.create",
  "membershipPayments.report",
  "staffSync.pull",
];

/** Nothing tells the server that such a request came before: what the network delivers twice or late counts twice, or is refused. */
const WITHOUT_KEY = [
  "membershipPeriods.create",
  "cashSessions.countComplete",
  "paymentCollection.update",
  "razorpayConfig.remove",
  "branches.create",
  "branches.deactivate",
  "branches.reactivate",
  "branches.moveMembers",
  "teamStaff.endAssignment",
  "announcements.cancel",
  "businesses/GYM/owner-requests",
];

/** Until somebody sees to it. */
const LASTING = 100;

/**
 * Each entry is as likely as the next, so a kind that is listed more often comes more often:
 * `status` has six of the fifteen.
 */
const SERVER_FAULTS = [
  { kind: "no-answer" },
  { kind: "lost-answer" },
  { kind: "cut-answer" },
  { kind: "twice" },
  { kind: "page" },
  { kind: "page", status: 403 },
  { kind: "blank" },
  { kind: "delay", ms: 25 },
  { kind: "status", status: 500 },
  { kind: "late-status", status: 500 },
  { kind: "status", status: 503 },
  { kind: "status", status: 429 },
  { kind: "status", status: 401 },
  { kind: "status", status: 500, times: LASTING },
  { kind: "status", status: 429, times: LASTING },
];

export async function beginFault(scene: Scene): Promise<void> {
  const { random, server, clerk, paths, tell } = scene;
  if (random.chance(0.5)) {
    const name = random.pick(Object.keys(PHONE_FAULTS));
    tell(`${clerk.email} meets ${name}`);
    // Some entries are requests to the server; awaiting them makes sure that the fault is there
    // before the next step begins.
    await PHONE_FAULTS[name]!(scene);
  } else {
    const path = random.pick(paths);
    // Thirteen of the fifteen faults remain for a path without a key. The look-up needs the path
    // as it is listed, with `GYM` still in it, so it comes before the replacement below.
    const faults = WITHOUT_KEY.includes(path) ? SERVER_FAULTS.filter(({ kind }) => !["twice", "delay"].includes(kind)) : SERVER_FAULTS;
    // The picked fault is spread last, so its own `times` wins: a lasting one keeps 100 even if 2
    // was drawn here, and the others keep the drawn number.
    const fault = { path: path.replace("GYM", clerk.desk.scope.businessId), times: random.between(1, 3), ...random.pick(faults) };
    tell(`the server meets ${JSON.stringify(fault)}`);
    await server.fail(fault);
  }
}

/** From now on everything works, and every phone has its application running. */
export async function endFaults(server: GymServer, clerks: readonly Clerk[]): Promise<void> {
  // The server is put right before the phones, so that an application which has to start again
  // below meets neither an old fault nor ended access.
  await server.clearFaults();
  await server.setAccess(RECEPTION, false);
  for (const clerk of clerks) {
    Object.assign(clerk.desk.phone, { connected: true, reachable: true, requestTimeoutMs: null, clockOffsetMs: 0, databaseFault: null });
    // It may have ended after the last work on that phone, where nobody noticed.
    await clerk.work(() => clerk.desk.readOutbox());
  }
}
