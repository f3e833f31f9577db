/*
 * Times the small pull and the first pull in one shared place, which must be started before either
 * run and is closed at the end.
 */
import type { BenchRow } from "../row";
import { type SyncPlace, startInNode } from "../sync/load-program";

let place: SyncPlace;

export const row: BenchRow = {
  name: "small-pull",
  compares: "a pull of 20 changed rows into 10,000 members and 20,000 visits, against the first pull",
  unit: "ms",
  limit: 0.02,
  prepare: async () => {
    place = await startInNode();
  },
  ours: () => place.run("smallPull"),
  reference: () => place.run("firstPull"),
  finish: async () => place.close(),
};
