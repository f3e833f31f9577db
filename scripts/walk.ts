import { spawnSync } from "node:child_process";
import { PROJECT_ROOT } from "./project-root";

/**
 * Presses everything on every screen in a browser, once for each role.
 *   --long       every role in both looks, with and without a network; keeps pictures in build/walk
 *   -g "admin"   and whatever else chooses among journeys
 */
const choice = process.argv.slice(2).filter((argument) => argument !== "--long");
const length = process.argv.includes("--long") ? "long" : "short";
const { status } = spawnSync("npx", ["playwright", "test", "e2e/walk", ...choice], {
  cwd: PROJECT_ROOT,
  stdio: "inherit",
  env: { ...process.env, WALK: length },
});
process.exit(status ?? 1);
