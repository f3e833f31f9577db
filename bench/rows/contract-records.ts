/*
 * Measures what the contract costs at the start: the size of its currency list, and the time to
 * build its schemas. For the time, the contract's schemas are written out as plain validator
 * calls, both versions are bundled into scripts, and each script runs in Node and prints its own
 * milliseconds. The scripts must have been bundled by prepare before either side is timed.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { isContractProcedure } from "@orpc/contract";
import { buildSync } from "esbuild";
import { contract } from "@/contracts/contract";
import { CURRENCY_CODES } from "@/contracts/fields/currency-codes";
import { PROJECT_ROOT } from "../../scripts/project-root";
import { bareSchemas } from "../bare-schemas";
import type { BenchRow } from "../row";

const folder = join(PROJECT_ROOT, "build/bench/contract-records");

const currencyList: BenchRow = {
  name: "currency-list",
  compares: "script that comes with the list of currencies, against the codes alone",
  unit: "bytes",
  limit: 4,
  rounds: 1,
  ours: async () => ({ value: statSync(bundle("currencies", 'export * from "@/contracts/fields/currency-codes";')).size }),
  // The length counts characters, which equals bytes as long as the codes are plain ASCII letters.
  reference: async () => ({ value: JSON.stringify(CURRENCY_CODES).length }),
};

let ours = "";
let bare = "";

const buildingRecords: BenchRow = {
  name: "contract-records",
  compares: "building all records of the contract without the script compiler, against the same ones made by the validator alone",
  unit: "ms",
  limit: 1.5,
  prepare: async () => {
    // This file and the next must exist before the bundles are made, since both bundles import the
    // first and the second bundle imports the other.
    source("start", "gc();\nglobalThis.startedAt = performance.now();");
    source("bare-schemas", bareSchemas(schemasBelow(contract)));
    ours = bundle("ours", timed("@/contracts/contract"));
    bare = bundle("bare", timed("./bare-schemas.mjs"));
  },
  ours: async () => ({ value: timeOf(ours) }),
  reference: async () => ({ value: timeOf(bare) }),
};

export const rows = [currencyList, buildingRecords];

/** The clock starts once the libraries are there and their garbage is gone. */
function timed(module: string): string {
  // Modules run in the order of their imports, so the order of this list decides what is timed:
  // whatever stands after the start file falls within the measurement.
  const imports = ["valibot", "@orpc/contract", "./start.mjs", module].map((path) => `import "${path}";`);
  return `${imports.join("\n")}\nconsole.log(performance.now() - globalThis.startedAt);`;
}

/** The fastest of some runs: each takes a few milliseconds only, and a busy machine doubles them. */
function timeOf(script: string): number {
  // Modules are evaluated once in a process, so each run needs a new one. The start file calls gc,
  // which exists only with --expose-gc.
  return Math.min(...Array.from({ length: 5 }, () => Number(execFileSync(process.execPath, ["--jitless", "--expose-gc", script], { encoding: "utf8" }))));
}

function schemasBelow(node: object): unknown[] {
  // What is not a procedure is taken for a group and searched further. A schema that two
  // procedures share appears twice in the list, and bareSchemas then makes it a constant.
  if (!isContractProcedure(node)) return Object.values(node).flatMap(schemasBelow);
  const { inputSchema, outputSchema } = node["~orpc"];
  return [inputSchema, outputSchema].filter((schema) => schema !== undefined);
}

function source(name: string, text: string): string {
  const file = join(folder, `${name}.mjs`);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, text);
  return file;
}

/**
 * The entry is written beside the other sources, which lets "./start.mjs" be found, and the result
 * differs from it in its ending only: ours.mjs becomes ours.cjs.
 */
function bundle(name: string, text: string): string {
  const outfile = join(folder, `${name}.cjs`);
  buildSync({
    entryPoints: [source(name, text)],
    outfile,
    bundle: true,
    minify: true,
    format: "cjs",
    platform: "node",
    // Otherwise the libraries would be loaded where they are first used, after the clock has started.
    ignoreAnnotations: true,
    tsconfig: join(PROJECT_ROOT, "tsconfig.json"),
  });
  return outfile;
}
