import { type ChildProcess, fork } from "node:child_process";
import { runDay } from "@/testing/phones/day";
import { GymServer } from "@/testing/phones/gym-server";
import { openWaits } from "@/testing/phones/open-waits";
import { runWeek } from "@/testing/phones/week";
import { readOptions } from "./read-options";

/**
 * Plays random days of a gym with two phones, and random weeks with three on which staff do whatever the application can write.
 * Counts those that end wrong; each is named by its seed.
 *   --seeds 5000    so many, from 1 or --from on
 *   --seconds 115   as many as fit
 *   --seed 17       this one alone, told step by step
 *   --of week       weeks alone, or with "day" days alone
 *   --lanes 2       so many at the same time, each with a server of its own
 */
const values = readOptions(
  {
    seeds: { type: "string", default: "100" },
    from: { type: "string", default: "1" },
    seconds: { type: "string" },
    seed: { type: "string" },
    of: { type: "string" },
    lanes: { type: "string", default: "4" },
  },
  ["seeds", "from", "seconds", "seed", "lanes"],
);

const PLAYS = { day: runDay, week: runWeek };
type Play = keyof typeof PLAYS;
const plays = (Object.keys(PLAYS) as Play[]).filter((play) => values.of === undefined || values.of === play);

type Job = { seed: number; of: Play };
type Ended = Job & { problems: string[]; isStuck: boolean };

const run = process.send ? playSeeds() : values.seed ? tell(Number(values.seed)) : lead();
run.then(
  (isSound) => process.exit(isSound ? 0 : 1),
  (error) => {
    console.error(error);
    process.exit(1);
  },
);

async function lead(): Promise<boolean> {
  const started = performance.now();
  const isOver = () => values.seconds !== undefined && performance.now() - started > Number(values.seconds) * 1000;
  const jobs = listJobs();
  let played = 0;
  let failed = 0;

  const sendNext = (lane: ChildProcess) => {
    lane.send((!isOver() && jobs.next().value) || "end");
  };
  const runLane = (): Promise<void> =>
    new Promise((resolve, reject) => {
      const lane = fork(__filename, { execArgv: ["--import", "tsx"] });
      let isStuck = false;
      lane.on("message", (message: "ready" | Ended) => {
        if (message !== "ready") {
          played += 1;
          isStuck = message.isStuck;
          if (message.problems.length > 0) {
            failed += 1;
            const { seed, of, problems } = message;
            console.log(`Seed ${seed} (npm run histories -- --of ${of} --seed ${seed}):\n  ${problems.join("\n  ")}`);
          }
        }
        // What is left of a history that did not end would disturb the next one.
        if (isStuck) lane.disconnect();
        else sendNext(lane);
      });
      lane.on("exit", (code) => {
        if (code === 0) resolve();
        else if (isStuck) resolve(runLane());
        else reject(new Error(`A lane ended with ${code}.`));
      });
    });
  await Promise.all(Array.from({ length: Number(values.lanes) }, runLane));
  console.log(`${played} histories in ${((performance.now() - started) / 1000).toFixed(0)} s, ${failed} ended wrong`);
  return played > 0 && failed === 0;
}

function* listJobs(): Generator<Job, undefined> {
  const end = values.seconds === undefined ? Number(values.from) + Number(values.seeds) : Number.POSITIVE_INFINITY;
  for (let seed = Number(values.from); seed < end; seed += 1) for (const of of plays) yield { seed, of };
}

async function playSeeds(): Promise<boolean> {
  const server = await GymServer.start();
  return new Promise((resolve) => {
    process.on("message", async (job: Job | "end") => {
      if (job === "end") {
        server.stop();
        return resolve(true);
      }
      process.send!({ ...job, ...(await play(job, server)) } satisfies Ended);
    });
    // The leader is gone.
    process.on("disconnect", () => {
      server.stop();
      process.exit(1);
    });
    process.send!("ready");
  });
}

async function tell(seed: number): Promise<boolean> {
  const server = await GymServer.start();
  const problems: string[] = [];
  for (const of of plays) problems.push(...(await play({ seed, of }, server, console.log)).problems);
  server.stop();
  console.log(problems.length > 0 ? `Ended wrong:\n  ${problems.join("\n  ")}` : "Ended well");
  return problems.length === 0;
}

/** Without a new step. */
const LONGEST_SECONDS = 60;
const TOLD_AT_END = 3;

type Outcome = Pick<Ended, "problems" | "isStuck">;

async function play({ seed, of }: Job, server: GymServer, tell: (line: string) => void = () => {}): Promise<Outcome> {
  const told: string[] = [];
  let beats = 0;
  const keep = (line: string) => {
    beats = 0;
    told.push(line);
    tell(line);
  };
  let heart: ReturnType<typeof setInterval> | undefined;
  // Counted in beats, because a machine that stood still for a minute says nothing against the history.
  const stuck = new Promise<Outcome>((resolve) => {
    heart = setInterval(() => {
      beats += 1;
      if (beats < LONGEST_SECONDS) return;
      const waits = openWaits().map((what) => `waits for ${what}`);
      resolve({ problems: ["It did not end. Its last steps:", ...told.slice(-TOLD_AT_END), ...waits], isStuck: true });
    }, 1000);
  });
  const ended = PLAYS[of](seed, server, keep)
    .catch((error: Error) => [String(error.stack)])
    .then((problems) => ({ problems, isStuck: false }));
  const outcome = await Promise.race([ended, stuck]);
  clearInterval(heart);
  return outcome;
}
