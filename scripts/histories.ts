import { type ChildProcess, fork } from "node:child_process";
import { parseArgs } from "node:util";
import { GymServer } from "../e2e/phones/gym-server";
import { runHistory } from "../e2e/phones/history";

/**
 * Plays random days of a gym with two phones and counts those that end wrong; each is named by its seed.
 *   --seeds 5000    so many, from 1 or --from on
 *   --seconds 100   as many as fit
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

type Ended = { seed: number; problems: string[] };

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
  const runLane = () =>
    new Promise<void>((resolve, reject) => {
      const lane = fork(__filename, { execArgv: ["--import", "tsx"] });
      lane.on("message", (message: "ready" | Ended) => {
        if (message !== "ready") {
          played += 1;
          if (message.problems.length > 0) {
            failed += 1;
            console.log(`Seed ${message.seed} (npm run histories -- --seed ${message.seed}):\n  ${message.problems.join("\n  ")}`);
          }
        }
        sendNext(lane);
      });
      lane.on("exit", (code) => (code === 0 ? resolve() : reject(new Error(`A lane ended with ${code}.`))));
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
      process.send!({ seed, problems: await play(seed, server) } satisfies Ended);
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
  const problems = await play(seed, server, console.log);
  server.stop();
  console.log(problems.length > 0 ? `Ended wrong:\n  ${problems.join("\n  ")}` : "Ended well");
  return problems.length === 0;
}

const LONGEST_MS = 60_000;

async function play(...args: Parameters<typeof runHistory>): Promise<string[]> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stuck = new Promise<string[]>((resolve) => {
    timer = setTimeout(() => resolve(["It did not end."]), LONGEST_MS);
  });
  const problems = await Promise.race([runHistory(...args).catch((error: Error) => [String(error.stack)]), stuck]);
  clearTimeout(timer);
  return problems;
}
