/*
 * Fills the sample gym with staff and their rights, and keeps one invitation waiting. Assignments
 * go straight into the records and come first, because the grants need their ids. Grants, one
 * revocation and one ending then go through the owner's own calls, made as of past days, so the
 * calls' checks apply to the sample as well. The days have to fit together: an assignment starts
 * before its grants, and the revocation and the ending follow them.
 */
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import type { StaffCapability } from "@/contracts/team/staff-tiers";
import type { DaySeed, GymSeed, SampleStaff } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { type Account, accounts } from "@/server/records/accounts";
import type { Branch } from "@/server/records/gyms";
import { type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { inviteStaff, isPending, staffInvitations } from "@/server/records/team/staff-invitations";

/**
 * The owner is left out because that assignment arrives ready in the seed.
 */
type People = Record<Exclude<keyof SampleStaff, "owner">, Account>;
type Branches = { main: Branch; second: Branch };

/** Staff of each role, with grants at their home branch, at another one and at all of them. */
export function seedSampleStaff(seed: GymSeed, people: People, { main, second }: Branches): SampleStaff {
  const { as, now, owner } = seed;
  const staff: SampleStaff = {
    owner,
    admin: assign(seed, people.admin, { role: "admin", homeBranchId: main.id, days: 395 }),
    reception: assign(seed, people.reception, { role: "reception", homeBranchId: main.id, days: 300 }),
    trainer: assign(seed, people.trainer, { role: "trainer", homeBranchId: second.id, days: 200 }),
    visiting: assign(seed, people.visiting, { role: "reception", homeBranchId: second.id, days: 150, measures: false }),
    ended: assign(seed, people.ended, { role: "reception", homeBranchId: main.id, days: 340 }),
  };
  addManager(seed, main);

  // Gives the owner's calls as of so many days ago. The grants are made 140 days back, when even
  // the youngest assignment above, of 150 days, has begun; giveGrant refuses an assignment that is
  // not active at the time of the call.
  const asOwner = (days: number) => as(owner, daysAgo(now, days));
  const { staffCapabilities, financeCapabilities } = asOwner(140);
  // A null branch gives the right at all branches.
  const may = ({ id: assignmentId }: StaffAssignment, capability: StaffCapability, branch: Branch | null) =>
    staffCapabilities.grant({ assignmentId, capability, branchId: branch?.id ?? null });
  may(staff.admin, "branch.checkin_settings.manage", main);
  may(staff.admin, "attendance.check_out", null);
  may(staff.admin, "attendance.correct", main);
  may(staff.reception, "attendance.check_out", null);
  may(staff.reception, "attendance.retrospective", main);
  may(staff.reception, "attendance.correct", second);
  may(staff.visiting, "attendance.check_out", second);

  // Hands back the grant itself, since its id is needed to revoke it later.
  const holds = ({ id: assignmentId }: StaffAssignment, capability: FinanceCapability, branch: Branch | null) =>
    financeCapabilities.grant({ assignmentId, capability, branchId: branch?.id ?? null }).grant;
  for (const right of ADMIN_RIGHTS) holds(staff.admin, right, null);
  holds(staff.reception, "finance.payment.report_pending", null);
  holds(staff.reception, "finance.cash_session.manage", main);
  holds(staff.reception, "finance.cash_expense.record", main);
  holds(staff.reception, "finance.claim.submit_self", main);
  holds(staff.visiting, "finance.cash_session.manage", null);
  // Given 140 days back and revoked 25 days back, so reception has a revoked grant beside the
  // active ones.
  const taken = holds(staff.reception, "finance.payment.confirm", main);
  asOwner(25).financeCapabilities.revoke({ grantId: taken.id });

  // Who left was never taken this right.
  holds(staff.ended, "finance.cash_expense.record", main);
  // Ending writes the assignment alone, so the grant above stays unrevoked on someone who has
  // left.
  asOwner(40).teamStaff.endAssignment({ assignmentId: staff.ended.id, reason: "Moved to another city" });
  return staff;
}

/** Somebody always has an invitation that waits, also tomorrow. */
export function keepInvitationWaiting({ records, now, staff }: DaySeed): void {
  // A negative count of days lies ahead: this asks what will still be pending at this time
  // tomorrow. An invitation that lapses in six hours does not count, and a new one is added beside
  // it.
  if (records.all(staffInvitations).some((invitation) => isPending(invitation, daysAgo(now, -1)))) return;
  inviteStaff(records, { email: "anitha.kurian@example.com", role: "reception", invitedByAssignmentId: staff.owner.id, now });
}

/** An admin who sees nothing of the gym's money. */
function addManager(seed: GymSeed, { id: homeBranchId }: Branch): void {
  // The account and the assignment start at the same moment, 90 days back.
  const createdAt = daysAgo(seed.now, 90);
  const facts = { name: "Nisha Thomas", mobileNumber: null, emailVerified: true, image: null, onboardingCompletedAt: createdAt };
  const account = seed.records.put(accounts, { id: seed.random.id(), email: "manager@tovrek.test", ...facts, createdAt, updatedAt: createdAt });
  // The assignment is not handed back and gets no grant here, so the role is all this admin has.
  assign(seed, account, { role: "admin", homeBranchId, days: 90 });
}

/**
 * Given one by one with a null branch, hence for all branches.
 */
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

type Assigned = { role: string; homeBranchId: string; days: number; measures?: boolean };

/**
 * When measures is left out, reception may record measurements and other roles may not. The
 * visiting receptionist passes false to go against that default.
 */
function assign({ records, random, now }: GymSeed, account: Account, { role, homeBranchId, days, measures = role === "reception" }: Assigned): StaffAssignment {
  // Everyone is put as still working, also the one who has left: endAssignment fills these three
  // fields later.
  const ending = { endedAt: null, endedByAssignmentId: null, endReason: null };
  const startsAt = daysAgo(now, days);
  return records.put(staffAssignments, { id: random.id(), accountId: account.id, role, startsAt, ...ending, homeBranchId, mayRecordMeasurements: measures });
}
