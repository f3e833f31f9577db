import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { StaffCapability } from "@/contracts/team/staff-tiers";
import type { GymSeed, SampleStaff } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { type Account, accounts } from "@/server/records/accounts";
import type { Branch } from "@/server/records/gyms";
import { financeGrants, type Grant, type StaffAssignment, staffAssignments, staffGrants } from "@/server/records/team/staff";
import { staffInvitations } from "@/server/records/team/staff-invitations";
import type { RecordKind } from "@/server/store/record-kind";

type People = Record<Exclude<keyof SampleStaff, "owner">, Account>;
type Branches = { main: Branch; second: Branch };

/** Staff of each role, with grants at their home branch, at another one and at all of them. */
export function seedSampleStaff(seed: GymSeed, people: People, { main, second }: Branches): SampleStaff {
  const { now, owner } = seed;
  const staff: SampleStaff = {
    owner,
    admin: assign(seed, people.admin, { role: "admin", homeBranchId: main.id, days: 360 }),
    reception: assign(seed, people.reception, { role: "reception", homeBranchId: main.id, days: 300 }),
    trainer: assign(seed, people.trainer, { role: "trainer", homeBranchId: second.id, days: 200 }),
    visiting: assign(seed, people.visiting, { role: "reception", homeBranchId: second.id, days: 150, measures: false }),
    ended: assign(seed, people.ended, { role: "reception", homeBranchId: main.id, days: 340, endedAt: daysAgo(now, 40) }),
  };

  addManager(seed, main);

  const may = (assignment: StaffAssignment, capability: StaffCapability, branch: Branch | null) => grant(seed, staffGrants, { assignment, capability, branch });
  may(staff.admin, "branch.checkin_settings.manage", main);
  may(staff.admin, "attendance.check_out", null);
  may(staff.admin, "attendance.correct", main);
  may(staff.reception, "attendance.check_out", null);
  may(staff.reception, "attendance.retrospective", main);
  may(staff.reception, "attendance.correct", second);
  may(staff.visiting, "attendance.check_out", second);

  const holds = (assignment: StaffAssignment, capability: FinanceCapability, branch: Branch | null, revokedAt: string | null = null) =>
    grant(seed, financeGrants, { assignment, capability, branch, revokedAt });
  for (const right of ADMIN_RIGHTS) holds(staff.admin, right, null);
  holds(staff.reception, "finance.payment.report_pending", null);
  holds(staff.reception, "finance.cash_session.manage", main);
  holds(staff.reception, "finance.cash_expense.record", main);
  holds(staff.reception, "finance.claim.submit_self", main);
  holds(staff.reception, "finance.payment.confirm", main, daysAgo(now, 25));

  // Somebody left and was never taken this right; its id comes from elsewhere, so that no other changes.
  grant({ ...seed, random: new SeededRandom(6_102) }, financeGrants, { assignment: staff.ended, capability: "finance.cash_expense.record", branch: main });

  const invitedAt = daysAgo(now, 2);
  const invitation = { id: seed.random.id(), email: "anitha.kurian@example.com", role: "reception" as const, invitedByAssignmentId: owner.id };
  seed.records.put(staffInvitations, { ...invitation, createdAt: invitedAt, expiresAt: daysAgo(invitedAt, -7), acceptedAt: null });
  return staff;
}

/** An admin who sees nothing of the gym's money. With ids of their own, so that nobody else's change. */
function addManager(seed: GymSeed, { id: homeBranchId }: Branch): void {
  const own = { ...seed, random: new SeededRandom(6_101) };
  const createdAt = daysAgo(seed.now, 90);
  const facts = { name: "Nisha Thomas", mobileNumber: null, emailVerified: true, image: null, onboardingCompletedAt: createdAt };
  const account = seed.records.put(accounts, { id: own.random.id(), email: "manager@tovrek.test", ...facts, createdAt, updatedAt: createdAt });
  assign(own, account, { role: "admin", homeBranchId, days: 90 });
}

const ADMIN_RIGHTS: readonly FinanceCapability[] = [
  "membership_invoices.read",
  "membership_invoices.issue",
  "finance.payment.report_pending",
  "finance.payment.confirm",
  "finance.payment.verify_noncash",
  "finance.cash_session.manage",
  "finance.cash_deposit.verify",
  "finance.supplier.read",
  "finance.supplier.bill.record",
  "finance.claim.read",
];

type Assigned = { role: string; homeBranchId: string; days: number; endedAt?: string; measures?: boolean };

function assign(
  { records, random, now, owner }: GymSeed,
  account: Account,
  { role, homeBranchId, days, endedAt = "", measures = role === "reception" }: Assigned,
): StaffAssignment {
  return records.put(staffAssignments, {
    id: random.id(),
    accountId: account.id,
    role,
    startsAt: daysAgo(now, days),
    endedAt: endedAt || null,
    endedByAssignmentId: endedAt ? owner.id : null,
    endReason: endedAt ? "Moved to another city" : null,
    homeBranchId,
    mayRecordMeasurements: measures,
  });
}

type Granted = { assignment: StaffAssignment; capability: string; branch: Branch | null; revokedAt?: string | null };

function grant({ records, random, owner, now }: GymSeed, kind: RecordKind<Grant>, { assignment, capability, branch, revokedAt = null }: Granted): void {
  records.put(kind, {
    id: random.id(),
    assignmentId: assignment.id,
    capability,
    branchId: branch?.id ?? null,
    grantedByAssignmentId: owner.id,
    grantedAt: daysAgo(now, 140),
    revokedByAssignmentId: revokedAt ? owner.id : null,
    revokedAt,
  });
}
