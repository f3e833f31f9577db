import { seedSampleAccess } from "@/server/attendance/sample-access";
import { seedSampleToday } from "@/server/attendance/sample-today";
import { forgetOldVisits, seedSampleVisits } from "@/server/attendance/sample-visits";
import { isDeskStaff } from "@/server/calls/call";
import type { DaySeed } from "@/server/calls/gym-seed";
import { SeededRandom } from "@/server/calls/seeded-random";
import type { Service } from "@/server/calls/service";
import { continueCashDrawers, keepDrawerEventful } from "@/server/cash/sample-drawers";
import { continueSampleMembers } from "@/server/members/sample-members";
import { leavePeriodUnbilled } from "@/server/members/sample-unbilled-periods";
import { scheduleAnnouncement } from "@/server/messages/sample-announcements";
import { tidyInbox } from "@/server/messages/sample-notifications";
import { goOnPaying } from "@/server/payments/sample-payments";
import { visits } from "@/server/records/attendance/visits";
import { type Branch, branches } from "@/server/records/gyms";
import { isActive, type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { businessDateAt } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";
import { Refusal } from "@/server/store/refusal";
import { payRegularBills } from "@/server/suppliers/sample-supplier-book";
import { keepInvitationWaiting } from "@/server/team/sample-staff";
import { actAsStaff } from "./act-as-staff";
import { sampleGym } from "./sample-gym";

/** Until when there is life in the sample gym. */
export const sampleLives = recordKind<{ id: "sample"; until: string }>("sampleLives");

const STEP_MS = 30 * 60_000;

type Step = (seed: DaySeed, after: string) => void;

/** What a new day brings, in this order: whoever joined has to pay, and the inbox tells of it. */
const DAILY: readonly Step[] = [
  (seed, after) => goOnPaying(seed, { after, periods: continueSampleMembers(seed, businessDateAt(after, seed.gym.timezone)) }),
  (seed, after) => payRegularBills(seed, businessDateAt(after, seed.gym.timezone)),
  continueCashDrawers,
  keepDrawerEventful,
  seedSampleAccess,
  leavePeriodUnbilled,
  scheduleAnnouncement,
  keepInvitationWaiting,
  tidyInbox,
  forgetOldVisits,
];

/** What goes on during the day. */
const THROUGH_THE_DAY: readonly Step[] = [seedSampleVisits, seedSampleToday];

/**
 * Lets the sample gym live until now: since the last look people have joined, renewed, paid and come, and every example is there
 * again. Nothing runs in the background: the server looks here before it answers. Whatever somebody entered stays as it is.
 */
export function liveOn({ store, clock }: Pick<Service, "store" | "clock">): void {
  const { gym, records } = sampleGym(store);
  const now = clock.now;
  const today = businessDateAt(now, gym.timezone);
  const after = records.get(sampleLives, "sample")?.until ?? newest(records.all(visits).map(({ arrivedAt }) => arrivedAt)) ?? now;
  const isNewDay = businessDateAt(after, gym.timezone) < today;
  if (!isNewDay && Date.parse(now) - Date.parse(after) < STEP_MS) return;

  const desk = records.all(staffAssignments).filter((assignment) => isActive(assignment, now) && isDeskStaff({ assignment }));
  const [owner] = desk.filter(({ role }) => role === "owner") as [StaffAssignment];
  const withRole = (role: string) => desk.find((assignment) => assignment.role === role) ?? owner;
  const [main, second = main] = records.where(branches, { status: "active" }) as [Branch, Branch?];
  const seed: DaySeed = {
    ...{ records, gym, now, today, random: new SeededRandom(Date.parse(after)), as: actAsStaff(records, gym.id) },
    staff: { owner, admin: withRole("admin"), reception: withRole("reception") },
    branches: { main, second },
  };
  for (const step of isNewDay ? [...DAILY, ...THROUGH_THE_DAY] : THROUGH_THE_DAY) {
    try {
      store.write(() => step(seed, after));
    } catch (error) {
      // Somebody may have changed the gym so that this cannot be; all else goes on.
      if (!(error instanceof Refusal)) console.error("A step of the sample gym's day failed", error);
    }
  }
  store.write(() => records.put(sampleLives, { id: "sample", until: now }));
}

function newest(instants: readonly string[]): string | undefined {
  return instants.toSorted().at(-1);
}
