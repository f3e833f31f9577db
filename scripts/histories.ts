import { parseArgs } from "node:util";
import { GymServer } from "../e2e/phones/gym-server";
import { openSessions, runHistory } from "../e2e/phones/history";

const { values } = parseArgs({ options: { seeds: { type: "string" }, from: { type: "string", default: "1" }, seed: { type: "string" } } });

main().then(
  (failed) => process.exit(failed ? 1 : 0),
  (error) => {
    console.error(error);
    process.exit(1);
  },
);

async function main() {
  const server = await GymServer.start();
  const sessions = await openSessions(server);
  let failed = 0;
  const first = Number(values.seed ?? values.from);
  const last = first + Number(values.seed ? 1 : (values.seeds ?? 100));
  const started = performance.now();
  for (let seed = first; seed < last; seed += 1) {
    const problems = await runHistory(seed, server, sessions, values.seed ? console.log : undefined).catch((error) => [String(error.stack)]);
    if (problems.length > 0) {
      failed += 1;
      console.log(`seed ${seed}:\n  ${problems.join("\n  ")}`);
    }
  }
  console.log(`${last - first} histories, ${failed} failed, ${((performance.now() - started) / 1000).toFixed(1)} s`);
  server.stop();
  return failed;
}
