/*
 * Runs three steps one after another, turns each into a count of passed and failed, and ends with
 * exit code 0 only when nothing failed and at least one test passed. Each tool is a child process
 * that this one waits for. The two test tools leave a JSON report in a folder that is emptied
 * first, so a report found there comes from this run.
 */
import { spawnSync } from "node:child_process";
import { existsSync, mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { PROJECT_ROOT } from "./project-root";

type Count = { passed: number; failed: number };

/** The whole test run: types and lint, then unit and screen tests, then journeys in a browser. It goes on after a failure. */
const results = join(PROJECT_ROOT, "build/test-results");
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });

const counts = [runCheck(), runJest(), runJourneys()];
const total = counts.reduce((sum, count) => ({ passed: sum.passed + count.passed, failed: sum.failed + count.failed }), { passed: 0, failed: 0 });
console.log(`${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed > 0 || total.passed === 0 ? 1 : 0);

function run(command: string[], env: Record<string, string> = {}): boolean {
  console.log(`\n> ${command.join(" ")}`);
  const result = spawnSync("npx", command, { cwd: PROJECT_ROOT, stdio: "inherit", env: { ...process.env, ...env } });
  return result.status === 0;
}

function runCheck(): Count {
  const clean = spawnSync("npm", ["run", "check"], { cwd: PROJECT_ROOT, stdio: "inherit" }).status === 0;
  return clean ? { passed: 0, failed: 0 } : { passed: 0, failed: 1 };
}

function runJest(): Count {
  const file = join(results, "jest.json");
  const clean = run(["jest", "--json", `--outputFile=${file}`]);
  // A tool that broke off before it wrote its report counts as one failure.
  if (!existsSync(file)) return { passed: 0, failed: 1 };
  const report = JSON.parse(readFileSync(file, "utf8"));
  // A file that could not even be loaded holds no failed test, yet it failed.
  const failed = report.numFailedTests + report.numRuntimeErrorTestSuites;
  // Jest can end badly though its report names no failure: 0 then becomes 1, while 3 stays 3.
  return { passed: report.numPassedTests, failed: clean ? failed : Math.max(failed, 1) };
}

function runJourneys(): Count {
  const file = join(results, "journeys.json");
  const clean = run(["playwright", "test"], { PLAYWRIGHT_JSON_OUTPUT_FILE: file });
  if (!existsSync(file)) return { passed: 0, failed: 1 };
  const { expected, flaky, unexpected } = JSON.parse(readFileSync(file, "utf8")).stats;
  // A journey that passed only on a second try counts as failed: 1 unexpected and 2 flaky make 3.
  return { passed: expected, failed: clean ? unexpected + flaky : Math.max(unexpected + flaky, 1) };
}
