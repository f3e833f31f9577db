/*
 * Runs the measurements in bench/rows one after another, prints a line for each and ends with exit
 * code 1 if one failed or could not be measured. A name on the command line narrows the run to
 * that row. For each row the sides are called in alternating rounds between its preparation and
 * its finish, the rounds are reduced to medians, and the ratio is held against the row's limit.
 */
import { readdirSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { PROJECT_ROOT } from "../scripts/project-root";
import { median } from "./median";
import type { BenchRow, Sample } from "./row";

const ROUNDS = 7;
const NAME_WIDTH = 22;

type Result = { ours: number; reference: number; ratio: number; sameWriting: boolean };

void main(process.argv[2]).then((failed) => process.exit(failed ? 1 : 0));

async function main(wanted: string | undefined): Promise<boolean> {
  const rows = (await loadRows()).filter((row) => !wanted || row.name === wanted);
  if (rows.length === 0) console.error(`No measurement is named ${wanted}.`);

  let failed = rows.length === 0;
  for (const row of rows) {
    // An error becomes a value here, so that a row that breaks is reported and the rows after it
    // still run.
    const result = await measure(row).catch((error: unknown) => (error instanceof Error ? error : new Error(String(error))));
    if (result instanceof Error) {
      failed = true;
      console.log(`${row.name.padEnd(NAME_WIDTH)} could not be measured: ${result.message.split("\n")[0]}  ${row.compares}`);
      continue;
    }
    const { ours, reference, ratio, sameWriting } = result;
    // Different writings outrank the ratio, since times cannot be compared when the sides did
    // different work. A ratio equal to the limit passes.
    const verdict = !sameWriting ? "FAILED: the sides wrote different rows" : ratio > row.limit ? "FAILED" : "ok";
    failed ||= verdict !== "ok";
    const figures = `${show(ours, row).padStart(11)} ${show(reference, row).padStart(11)} ${ratio.toFixed(3).padStart(8)} (at most ${row.limit})`;
    console.log(`${row.name.padEnd(NAME_WIDTH)} ${figures}  ${verdict}  ${row.compares}`);
  }
  return failed;
}

async function loadRows(): Promise<BenchRow[]> {
  const folder = join(PROJECT_ROOT, "bench/rows");
  const files = readdirSync(folder).filter((name) => name.endsWith(".ts"));
  // Sorting fixes the order of the printed lines, and Promise.all keeps it whichever module loads
  // first.
  const modules = await Promise.all(files.sort().map((name) => import(pathToFileURL(join(folder, name)).href)));
  return modules.flatMap((module) => (Array.isArray(module.rows) ? module.rows : [module.row]));
}

/** The sides take turns and change who begins, so that a busy moment of the machine meets both. */
async function measure(row: BenchRow): Promise<Result> {
  let isMeasured = false;
  try {
    await row.prepare?.();
    const rounds: [ours: Sample, reference: Sample][] = [];
    for (let round = 0; round < (row.rounds ?? ROUNDS); round += 1) {
      if (round % 2 === 0) {
        const ours = await row.ours();
        rounds.push([ours, await row.reference()]);
      } else {
        const reference = await row.reference();
        rounds.push([await row.ours(), reference]);
      }
    }
    isMeasured = true;
    // The ratio is the median of each round's own ratio, not the ratio of the medians: rounds of
    // 10/5, 9/3 and 8/8 give 2, 3 and 1, so 2, while the medians 9 and 5 would give 1.8. Sides
    // that both report no writing count as equal.
    return {
      ours: median(rounds.map(([ours]) => ours.value)),
      reference: median(rounds.map(([, reference]) => reference.value)),
      ratio: median(rounds.map(([ours, reference]) => ours.value / reference.value)),
      sameWriting: rounds.every(([ours, reference]) => JSON.stringify(ours.written) === JSON.stringify(reference.written)),
    };
  } finally {
    // After a failure there may be nothing to finish; what went wrong first is what is told.
    await row.finish?.().catch((error: unknown) => {
      if (isMeasured) throw error;
    });
  }
}

/**
 * Small values keep decimals: 3.456 shows as 3.46 ms and 12.7 as 13 ms. A unit other than requests
 * and ms is taken as bytes, so 1,536 shows as 1.5 KiB, and from 10,240 on the decimal is dropped.
 */
function show(value: number, { unit }: BenchRow): string {
  if (unit === "requests") return `${value} ${unit}`;
  return unit === "ms" ? `${value.toFixed(value < 10 ? 2 : 0)} ms` : `${(value / 1024).toFixed(value < 10_240 ? 1 : 0)} KiB`;
}
