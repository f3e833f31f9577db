/*
 * Brings the sample gym from the day of its newest visit up to today. Nothing happens when that
 * visit is from today; otherwise the staff and the open branches are gathered into one seed, and
 * the steps run in a single store write, with new periods made before their payments.
 */
import { seedSampleAccess } from "@/server/attendance/sample-access";
import { seedSampleVisits } from "@/server/attendance/sample-visits";
import { isDeskStaff } from "@/server/calls/call";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import type { Service } from "@/server/calls/service";
import { continueCashDrawer } from "@/server/cash/sample-drawers";
import { continueSampleMembers } from "@/server/members/sample-members";
import { payForPeriods } from "@/server/payments/sample-payments";
import { visits } from "@/server/records/attendance/visits";
import { type Branch, branches } from "@/server/records/gyms";
import { isActive, type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { businessDateAt } from "@/server/store/business-dates";
import { newestFirst } from "@/server/store/newest-first";
import { payRegularBills } from "@/server/suppliers/sample-supplier-book";
import { actAsStaff } from "./act-as-staff";
import { sampleGym } from "./sample-gym";

/**
 * Life went on in the sample gym while the server was off: on a later day people have joined, renewed, paid and come, and its
 * screens of today have something to show. Whatever somebody entered stays as it is; only a forgotten drawer is closed.
 */
export function continueSampleGym({ store, clock }: Pick<Service, "store" | "clock">): void {
  const now = clock.now;
  const { gym, records } = sampleGym(store);
  const today = businessDateAt(now, gym.timezone);
  const [latest] = newestFirst(records.all(visits), ({ arrivedAt, id }) => ({ at: arrivedAt, id }), { limit: 1 }).rows;
  // Without any visit `after` is now, so `since` is today and nothing is added.
  const after = latest?.arrivedAt ?? now;
  const since = businessDateAt(after, gym.timezone);
  // Days are those of the gym's timezone: in Kolkata 18:00Z is still 23:30, while 18:40Z is ten
  // minutes into the next day and lets the function go on.
  if (since >= today) return;

  const desk = records.all(staffAssignments).filter((assignment) => isActive(assignment, now) && isDeskStaff({ assignment }));
  const [owner] = desk.filter(({ role }) => role === "owner") as [StaffAssignment];
  // The owner stands in where nobody at the desk has the role.
  const withRole = (role: string) => desk.find((assignment) => assignment.role === role) ?? owner;
  const staff = { owner, admin: withRole("admin"), reception: withRole("reception") };
  const open = records.where(branches, { status: "active" });
  // With a single open branch, `second` is `main` again.
  const [main, second = main] = open as [Branch, Branch?];
  // The newest visit's time seeds the randomness, so the same starting point gives the same
  // sequence; `| 0` folds the milliseconds into a signed 32-bit number.
  const seed = { records, gym, now, today, random: new SeededRandom(Date.parse(after) | 0), as: actAsStaff(records, gym.id) };
  store.write(() => {
    const periods = continueSampleMembers(seed, { since, branchIds: open.map(({ id }) => id) });
    payForPeriods({ ...seed, staff, newsSince: daysAgo(now, 1) }, periods);
    payRegularBills({ ...seed, staff, branches: { main, second } }, since);
    for (const { id } of open) continueCashDrawer({ ...seed, staff }, id);
    seedSampleVisits(seed, { branches: open, recordedBy: desk, after });
    seedSampleAccess(seed, staff);
  });
}
