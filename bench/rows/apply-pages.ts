import type { BenchRow, Sample } from "../row";
import { type SyncPlace, startInBrowser, startInNode } from "../sync/load-program";

/** Page text in, committed rows out, with held rows, removals and the window of visits. */
function applyPages(place: string, start: () => Promise<SyncPlace>): BenchRow {
  let started: SyncPlace;
  let plainWay: "writeAlone" | "writeTogether";
  return {
    name: `apply-pages-${place}`,
    compares: "10,000 members in 20 pages, against the quicker of two plain ways to write their rows in 20 transactions",
    unit: "ms",
    limit: 1.25,
    prepare: async () => {
      started = await start();
      // The first runs also compile the scripts.
      for (const side of ["applyPages", "writeAlone", "writeTogether"] as const) await started.run(side);
      const [alone, together] = [await quickestOfThree(started, "writeAlone"), await quickestOfThree(started, "writeTogether")];
      plainWay = alone.value < together.value ? "writeAlone" : "writeTogether";
    },
    ours: () => started.run("applyPages"),
    reference: () => started.run(plainWay),
    finish: async () => started.close(),
  };
}

/** Other work of the machine only ever adds time. */
async function quickestOfThree(place: SyncPlace, side: "writeAlone" | "writeTogether"): Promise<Sample> {
  const samples = [await place.run(side), await place.run(side), await place.run(side)];
  return samples.reduce((quickest, sample) => (sample.value < quickest.value ? sample : quickest));
}

export const rows = [applyPages("node", startInNode), applyPages("browser", startInBrowser)];
