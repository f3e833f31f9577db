/*
 * Builds complete team assignments for tests out of the few fields that a test cares about. Grants
 * are written as pairs of capability and branch, and the branch names come from the two branches
 * defined here.
 */
import type { TeamAssignment } from "./permission-model";

export const MAIN = "11111111-1111-4111-8111-111111111111";
export const SECOND = "22222222-2222-4222-8222-222222222222";
export const BRANCHES = [
  { id: MAIN, name: "Main" },
  { id: SECOND, name: "Second" },
];

type Held<Capability> = [capability: Capability, branchId: string | null];

/**
 * The real grant lists are taken out of the type, so a test can give grants only as pairs.
 */
type Fields = Partial<Omit<TeamAssignment, "staffCapabilities" | "financeGrants">> & {
  staff?: Held<TeamAssignment["staffCapabilities"][number]["capability"]>[];
  finance?: Held<TeamAssignment["financeGrants"][number]["capability"]>[];
};

/** The grants have the ids "staff-0", "finance-0" and so on. */
export function assignmentOf({ staff = [], finance = [], ...fields }: Fields = {}): TeamAssignment {
  // The index sets the month: pair 0 is granted in 2026-01, pair 1 in 2026-02. Later pairs are
  // therefore newer, which the history tests rely on. The single digit leaves room for nine pairs.
  const grants = <Capability>(kind: string, held: Held<Capability>[]) =>
    held.map(([capability, branchId], index) => ({
      id: `${kind}-${index}`,
      capability,
      branchId,
      branchName: BRANCHES.find(({ id }) => id === branchId)?.name ?? null,
      grantedAt: `2026-0${index + 1}-01T08:00:00.000Z`,
    }));
  return {
    assignmentId: "33333333-3333-4333-8333-333333333333",
    displayName: "Divya Menon",
    role: "reception",
    status: "active",
    startsAt: "2026-01-05T08:00:00.000Z",
    endsAt: null,
    endReason: null,
    homeBranchId: MAIN,
    homeBranchName: "Main",
    ...fields,
    staffCapabilities: grants("staff", staff),
    financeGrants: grants("finance", finance),
  };
}
