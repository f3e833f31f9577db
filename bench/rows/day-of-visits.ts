/*
 * Times 200 reads of one day's visits in a store that holds 1,000 days, and the same reads in a
 * store that holds that day alone. One function fills both stores in prepare and one function
 * reads them, so the two sides differ in the number of days. Each read checks its count, so a
 * wrong range fails the row instead of yielding a time.
 */
import { randomUUID } from "node:crypto";
import { NEW_VISIT, type Visit, visits } from "@/server/records/attendance/visits";
import { Records } from "@/server/store/records";
import { Store } from "@/server/store/store";
import type { BenchRow } from "../row";

const DAY_MS = 86_400_000;
const DAYS = 1000;
const VISITS_A_DAY = 200;
const READS = 200;
const TODAY = Date.parse("2031-03-01T00:00:00Z");

let yearsOfVisits: Store;
let oneDay: Store;

export const row: BenchRow = {
  name: "day-of-visits",
  compares: "the server's reading of one day among 200,000 visits, against the same day alone",
  unit: "ms",
  limit: 2,
  prepare: async () => {
    yearsOfVisits = gymWithDays(DAYS);
    oneDay = gymWithDays(1);
    // An untimed pass over both stores keeps first-use work out of the samples.
    for (const store of [yearsOfVisits, oneDay]) readToday(store);
  },
  ours: async () => ({ value: readToday(yearsOfVisits) }),
  reference: async () => ({ value: readToday(oneDay) }),
  finish: async () => {
    for (const store of [yearsOfVisits, oneDay]) store.close();
  },
};

function gymWithDays(days: number): Store {
  const store = new Store(":memory:");
  const records = new Records(store, "gym", false);
  store.write(() => {
    for (let index = 0; index < days * VISITS_A_DAY; index++) {
      // Index 405 falls two days back at minute 5, which is 2031-02-27T00:05Z. A day's last visit
      // is at 03:19, so no day runs into the next.
      const arrivedAt = new Date(TODAY - Math.floor(index / VISITS_A_DAY) * DAY_MS + (index % VISITS_A_DAY) * 60_000).toISOString();
      const visit: Visit = { ...NEW_VISIT, ...ids(), arrivedAt, createdAt: arrivedAt, admissionBasis: "covered", recordedByAssignmentId: null };
      records.put(visits, visit);
    }
  });
  return store;
}

const ids = () => ({ id: randomUUID(), memberId: randomUUID(), branchId: "branch", requestKey: randomUUID() });

function readToday(store: Store): number {
  const records = new Records(store, "gym");
  const started = performance.now();
  for (let read = 0; read < READS; read++) {
    if (records.between(visits, "arrivedAt", TODAY, TODAY + DAY_MS - 1).length !== VISITS_A_DAY) throw new Error("The day has other visits.");
  }
  return performance.now() - started;
}
