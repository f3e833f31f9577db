/*
 * Lets a test write members, periods and finance rights straight into the records of a gym, past
 * the calls and their checks. Each helper opens a store write of its own, so a test can call it as
 * it is. Defaults make a complete record, and what the test passes as a change is spread last and
 * wins.
 */
import { randomUUID } from "node:crypto";
import type { FinanceCapability } from "@/contracts/team/finance-capability-keys";
import { branches } from "@/server/records/gyms";
import { type Member, members } from "@/server/records/members/member";
import { type MembershipPeriod, membershipPeriods } from "@/server/records/members/membership-period";
import { membershipPlans, planRevisions } from "@/server/records/members/membership-plan";
import { financeGrants, staffAssignments } from "@/server/records/team/staff";
import type { SignedIn, TestServer } from "./test-server";

/** A gym in which a test arranges members, plans and rights of its own. */
export function arrange(server: TestServer, { gymId }: SignedIn) {
  const records = server.records(gymId);
  const write = <T>(work: () => T): T => server.service.store.write(work);
  const createdAt = "2026-01-01T00:00:00.000Z";
  // Members belong to this branch unless told otherwise, and its id is handed out so that a test
  // can name the same one.
  const [branch] = records.where(branches, { status: "active" });
  if (!branch) throw new Error("The sample gym has no active branch.");
  // Gives the numbers T1, T2 and so on. The count belongs to one call of arrange; a second call
  // for the same gym begins at T1 again.
  let members_ = 0;

  return {
    records,
    branchId: branch.id,

    member: (change: Partial<Member> = {}): Member =>
      write(() =>
        records.put(members, {
          id: randomUUID(),
          memberNumber: `T${++members_}`,
          displayName: "Leela Thomas",
          phone: "+919800000000",
          email: null,
          homeBranchId: branch.id,
          status: "active",
          createdAt,
          updatedAt: createdAt,
          archivings: [],
          ...change,
        }),
      ),

    /** A period of a plan of its own, offered at the given price. */
    period: (
      memberId: string,
      { priceMinor = 150_000, offered = true, ...change }: Partial<MembershipPeriod> & { priceMinor?: number; offered?: boolean } = {},
    ) =>
      write(() => {
        // Plan and revision are new for every period, so a test can price one without touching
        // another. The price and offered go to the revision; the rest of the change goes to the
        // period.
        const plan = records.put(membershipPlans, { id: randomUUID(), planKind: "monthly", legacyDefault: false, firstLabel: "Monthly", createdAt });
        const shared = { scope: "all" as const, branchIds: [], reason: null, createdAt };
        const revision = records.put(planRevisions, { ...shared, id: randomUUID(), planId: plan.id, label: "Monthly", offered, priceMinor, currency: "INR" });
        const scope = { branchScope: "all" as const, scopeHomeBranchId: null, scopeBranchIds: [] };
        // Begins in 2030: a test that needs a period running earlier has to pass a startDate.
        const dates = { startDate: "2030-01-01", lastValidDate: "2099-12-31", anchorDay: 1 };
        const named = { planKind: "monthly" as const, planRevisionId: revision.id, planLabel: "Monthly", reason: null, createdAt };
        return records.put(membershipPeriods, { id: randomUUID(), memberId, ...named, ...dates, ...scope, ...change });
      }),

    /** Takes every finance right of the sample gym away, so that a test can give its own. */
    withoutRights: ({ accountId }: SignedIn) =>
      write(() => {
        // Covers each assignment of the account in this gym, and revoked grants as well as active
        // ones. They are removed, not revoked, so no history is left. Staff capabilities stay.
        for (const { id } of records.where(staffAssignments, { accountId })) {
          for (const grant of records.where(financeGrants, { assignmentId: id })) records.remove(financeGrants, grant.id);
        }
      }),

    grant: ({ accountId }: SignedIn, capability: FinanceCapability, branchId: string | null = null) =>
      write(() => {
        const [assignment] = records.where(staffAssignments, { accountId });
        if (!assignment) throw new Error("That account does not work in this gym.");
        // The holder stands as the giver too, and whether the role may hold the capability is not
        // asked.
        const given = { grantedByAssignmentId: assignment.id, grantedAt: createdAt, revokedByAssignmentId: null, revokedAt: null };
        records.put(financeGrants, { id: randomUUID(), assignmentId: assignment.id, capability, branchId, ...given });
      }),
  };
}
