import { businessDateAt } from "../business-dates";
import { isDeskStaff } from "../calls/call";
import { branches } from "../records/gyms";
import { newestFirst } from "../records/newest-first";
import { isActive, staffAssignments } from "../records/staff";
import { visits } from "../records/visits";
import type { Service } from "../service";
import { sampleGym } from "../trial/sample-access";
import { seedSampleVisits } from "./sample-visits";
import { SeededRandom } from "./seeded-random";

/**
 * People went on coming to the sample gym while the server was off: on a later day its screens of today have something to
 * show. Visits are added and nothing else is touched, so whatever somebody entered stays as it is.
 */
export function continueSampleVisits({ store, clock }: Pick<Service, "store" | "clock">): void {
  const now = clock.now;
  const { gym, records } = sampleGym(store);
  const today = businessDateAt(now, gym.timezone);
  const [latest] = newestFirst(records.all(visits), ({ arrivedAt, id }) => ({ at: arrivedAt, id }), { limit: 1 }).rows;
  const after = latest?.arrivedAt ?? now;
  if (businessDateAt(after, gym.timezone) >= today) return;

  const desk = records.all(staffAssignments).filter((assignment) => isActive(assignment, now) && isDeskStaff({ assignment }));
  const place = { branches: records.where(branches, { status: "active" }), recordedBy: desk.map(({ id }) => id) };
  const random = new SeededRandom(Date.parse(after) | 0);
  store.write(() => seedSampleVisits({ records, gym, now, today, random }, { ...place, after }));
}
