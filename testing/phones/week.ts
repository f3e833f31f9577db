import { FINANCE_CAPABILITY_KEYS } from "@/contracts/team/finance-capability-keys";
import { SeededRandom } from "@/server/calls/seeded-random";
import type { ErrandName } from "@/testing/errands/errands";
import { readBooks } from "./books";
import { compareBooks, compareCopy, findUnseen } from "./check-history";
import { Clerk } from "./clerk";
import { compareAccess } from "./compare-access";
import { compareBalances } from "./compare-balances";
import { compareReports, readTotals } from "./compare-reports";
import { compareErrands, readErrandBooks } from "./errand-books";
import { beginFault, DESK_PATHS, endFaults } from "./faults";
import type { GymServer } from "./gym-server";

/**
 * A random week of a gym: reception, an admin and the owner do on their own phones whatever the application can write, and meet
 * every kind of failure.
 */

const STAFF = { reception: "reception@tovrek.test", admin: "admin@tovrek.test", owner: "owner@tovrek.test" } as const;
const DAYS = 7;
const STEPS_PER_DAY = 12;
const STEPS = DAYS * STEPS_PER_DAY;
const FAULTS_PER_STEP = 0.4;
const MEMBERS = 12;
/** How often somebody else does the same while a form is open. */
const ASIDES = 0.15;

/** What all of them may do at once. Of a setting that several change, nobody could say which value stays. */
const MONEY = /^(supplierFinance|cashSessions|membershipInvoices|membershipPayments|razorpayPayments|openingBalances)\./;

/** Gives what was wrong at the end; nothing when all is well. `tell` hears of each step. */
export async function runWeek(seed: number, server: GymServer, tell: (line: string) => void = () => {}): Promise<string[]> {
  await server.reset(MEMBERS);
  const random = new SeededRandom(seed);
  const clerks: Clerk[] = [];
  try {
    for (const email of Object.values(STAFF)) clerks.push(await Clerk.begin(server, email, random, tell));
    const owner = clerks.at(-1)!;
    await shareMoneyRights(owner);
    const before = { desk: await readBooks(server), errands: await readErrandBooks(server), totals: await readTotals(server, owner) };
    for (let step = 0; step < STEPS; step += 1) {
      if (step % STEPS_PER_DAY === 0 && step > 0) {
        await server.sleepUntilTomorrow();
        await server.capture(random.between(1_000, 500_000));
      }
      const clerk = random.pick(clerks);
      const errand = random.pick(clerk.desk.app.ERRAND_NAMES);
      if (random.chance(FAULTS_PER_STEP)) await beginFault({ random, server, clerk, paths: random.chance(0.3) ? DESK_PATHS : [errand], tell });
      if (MONEY.test(errand) && random.chance(0.1)) await Promise.all(clerks.map((one, index) => one.work(() => one.runErrand(errand, step + index * STEPS))));
      else await takeStep({ step, random, clerk, errand, colleague: random.pick(clerks.filter((one) => one !== clerk)) });
    }

    await endFaults(server, clerks);
    const problems: string[] = [];
    for (const clerk of clerks) {
      problems.push(...(await findUnseen(clerk)));
      await clerk.settleErrands();
      await clerk.restart();
      await clerk.desk.syncCycle();
    }
    problems.push(...(await compareBooks({ server, clerks, before: before.desk })));
    problems.push(...(await compareErrands({ server, clerks, before: before.errands })));
    problems.push(...(await compareReports(server, owner, before.totals)));
    problems.push(...(await compareBalances(server, owner)));
    problems.push(...(await compareAccess(owner)));
    for (const clerk of clerks) problems.push(...(await compareCopy(server, clerk)));
    return problems;
  } finally {
    for (const { desk } of clerks) await desk.phone.discard();
  }
}

/** The admin keeps the books together with the owner. */
async function shareMoneyRights({ api }: Clerk): Promise<void> {
  const { list, grant } = api.financeCapabilities;
  const { eligibleAssignments, grants } = await list();
  const { assignmentId } = eligibleAssignments.find(({ role }) => role === "admin")!;
  const isHeld = (right: string) => grants.some((one) => one.assignmentId === assignmentId && one.capability === right && one.status === "active");
  const missing = FINANCE_CAPABILITY_KEYS.filter((right) => !isHeld(right));
  await Promise.all(missing.map((capability) => grant({ assignmentId, capability, branchId: null })));
}

type Step = { step: number; random: SeededRandom; clerk: Clerk; errand: ErrandName; colleague: Clerk };

async function takeStep({ step, random, clerk, errand, colleague }: Step): Promise<void> {
  const choice = random.next();
  if (choice < 0.6) {
    let aside = Promise.resolve();
    const meanwhile = () => {
      // Beyond the numbers of those who work at once.
      if (random.chance(ASIDES)) aside = colleague.work(() => colleague.runErrand(errand, step + 3 * STEPS));
      return aside;
    };
    await clerk.work(() => clerk.runErrand(errand, step, meanwhile));
    return aside;
  }
  if (choice < 0.8) return clerk.work(() => clerk.enter(step));
  if (choice < 0.9) return clerk.work(() => clerk.desk.syncCycle());
  if (choice < 0.95) await clerk.work(() => clerk.settleRefused());
  else await clerk.restart();
}
