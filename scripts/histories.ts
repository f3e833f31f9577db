import { type ChildProcess, fork } from "node:child_process";
import { parseArgs } from "node:util";
import { GymServer } from "@/testing/phones/gym-server";
import { runHistory } from "@/testing/phones/history";
import { openWaits } from "@/testing/phones/open-waits";

/**
 * Plays random days of a gym with two phones and counts those that end wrong; each is named by its seed.
 *   --seeds 5000    so many, from 1 or --from on
 *   --seconds 115   as many as fit
 *   --seed 17       this one alone, told step by step
 */
const { values } = parseArgs({
  options: {
    seeds: { type: "string", default: "100" },
    from: { type: "string", default: "1" },
    seconds: { type: "string" },
    seed: { type: "string" },
  },
});

/** Each has a server of its own. */
const LANES = 4;

type Ended = { seed: number; problems: string[]; isStuck: boolean };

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
  const end = values.seconds === undefined ? Number(values.from) + Number(values.seeds) : Number.POSITIVE_INFINITY;
  let next = Number(values.from);
  let played = 0;
  let failed = 0;

  const sendNext = (lane: ChildProcess) => {
    if (next >= end || isOver()) return lane.send("end");
    lane.send(next);
    next += 1;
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
            console.log(`Seed ${message.seed} (npm run histories -- --seed ${message.seed}):\n  ${message.problems.join("\n  ")}`);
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
  await Promise.all(Array.from({ length: LANES }, runLane));
  console.log(`${played} histories in ${((performance.now() - started) / 1000).toFixed(0)} s, ${failed} ended wrong`);
  return played > 0 && failed === 0;
}

async function playSeeds(): Promise<boolean> {
  const server = await GymServer.start();
  return new Promise((resolve) => {
    process.on("message", async (seed: number | "end") => {
      if (seed === "end") {
        server.stop();
        return resolve(true);
      }
      process.send!({ seed, ...(await play(seed, server)) } satisfies Ended);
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
  const { problems } = await play(seed, server, console.log);
  server.stop();
  console.log(problems.length > 0 ? `Ended wrong:\n  ${problems.join("\n  ")}` : "Ended well");
  return problems.length === 0;
}

const LONGEST_SECONDS = 60;
const TOLD_AT_END = 3;

async function play(seed: number, server: GymServer, tell: (line: string) => void = () => {}): Promise<Omit<Ended, "seed">> {
  const told: string[] = [];
  const keep = (line: string) => {
    told.push(line);
    tell(line);
  };
  let beats = 0;
  let heart: ReturnType<typeof setInterval> | undefined;
  // Counted in beats, because a machine that stood still for a minute says nothing against the history.
  const stuck = new Promise<Omit<Ended, "seed">>((resolve) => {
    heart = setInterval(() => {
      beats += 1;
      if (beats < LONGEST_SECONDS) return;
      const waits = openWaits().map((what) => `waits for ${what}`);
      resolve({ problems: ["It did not end. Its last steps:", ...told.slice(-TOLD_AT_END), ...waits], isStuck: true });
    }, 1000);
  });
  const ended = runHistory(seed, server, keep)
    .catch((error: Error) => [String(error.stack)])
    .then((problems) => ({ problems, isStuck: false }));
  const outcome = await Promise.race([ended, stuck]);
  clearInterval(heart);
  return outcome;
}
