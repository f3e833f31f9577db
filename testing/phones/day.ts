import { SeededRandom } from "@/server/calls/seeded-random";
import { readBooks } from "./books";
import { compareBooks, compareCopy, findUnseen } from "./check-history";
import { Clerk } from "./clerk";
import { Colleague } from "./colleague";
import { beginFault, DESK_PATHS, endFaults, RECEPTION } from "./faults";
import type { GymServer } from "./gym-server";

/**
 * A random day of a gym: two phones and a colleague at the server, with saves, edits, restarts and about twenty faults.
 * When the faults have stopped, two sync cycles must bring phones and books together.
 */

const STEPS = 45;
const FAULTS_PER_STEP = 0.45;
const MEMBERS = 12;

/** Gives what was wrong at the end; nothing when all is well. `tell` hears of each step. */
export async function runDay(seed: number, server: GymServer, tell: (line: string) => void = () => {}): Promise<string[]> {
  await server.reset(MEMBERS);
  const random = new SeededRandom(seed);
  const colleague = await Colleague.begin(server, "admin@tovrek.test", random);
  const clerks: Clerk[] = [];
  try {
    for (const email of [RECEPTION, "owner@tovrek.test"]) clerks.push(await Clerk.begin(server, email, random, tell));
    const before = await readBooks(server);
    for (let step = 0; step < STEPS; step += 1) {
      const clerk = random.pick(clerks);
      if (random.chance(FAULTS_PER_STEP)) await beginFault({ random, server, clerk, paths: DESK_PATHS, tell });
      await takeStep({ step, random, clerk, clerks, colleague });
    }

    await endFaults(server, clerks);
    const problems: string[] = [];
    for (const clerk of clerks) {
      problems.push(...(await findUnseen(clerk)));
      // Starting goes with a sync cycle of its own.
      await clerk.restart();
      await clerk.desk.syncCycle();
    }
    problems.push(...(await compareBooks({ server, clerks, others: colleague.requestKeys, before })));
    for (const clerk of clerks) problems.push(...(await compareCopy(server, clerk)));
    return problems;
  } finally {
    for (const { desk } of clerks) await desk.phone.discard();
  }
}

type Step = { step: number; random: SeededRandom; clerk: Clerk; clerks: Clerk[]; colleague: Colleague };

async function takeStep({ step, random, clerk, clerks, colleague }: Step): Promise<void> {
  const choice = random.next();
  if (choice < 0.1) return colleague.work(step);
  if (choice < 0.64) return clerk.work(() => clerk.enter(step));
  if (choice < 0.73) return clerk.work(() => Promise.all([clerk.desk.syncCycle(), clerk.enter(step)]));
  if (choice < 0.86) return clerk.work(() => clerk.desk.syncCycle());
  if (choice < 0.91) await Promise.all(clerks.map((one) => one.work(() => one.desk.syncCycle())));
  else if (choice < 0.96) await clerk.work(() => clerk.settleRefused());
  else await clerk.restart();
}
