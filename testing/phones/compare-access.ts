import type { Clerk } from "./clerk";

/** Whoever has a membership has it everywhere, and a plan for the home branch opens the present one, however often its member moved. */
export async function compareAccess({ api }: Clerk): Promise<string[]> {
  const [{ members }, branches] = await Promise.all([api.members.list({ limit: 100, membership: "current" }), api.branches.list()]);
  const problems = members.map(async ({ id: memberId, homeBranchId }) => {
    const { periods } = await api.membershipPeriods.list({ memberId });
    const isForHome = periods.some(({ status, branchScope }) => status === "current" && branchScope === "home");
    const found = await Promise.all(
      branches.map(async ({ id: branchId }) => {
        const { state, allowed } = await api.accessGrants.entitlement({ memberId, branchId });
        const isRight = state !== "expired" && (allowed || !isForHome || branchId !== homeBranchId);
        return isRight ? [] : [`member ${memberId} counts as ${state} at branch ${branchId}`];
      }),
    );
    return found.flat();
  });
  return (await Promise.all(problems)).flat();
}
