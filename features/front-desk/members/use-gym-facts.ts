import type { InferOutput } from "valibot";
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import type { gymSummaryTodayOutput } from "@/contracts/gym/gym-summary";
import { useAsync } from "@/ui/loading/use-async";
import type { EarlyMembers } from "./use-early-members";

export type GymFacts = {
  /** For the counts on the chips; null without a network. */
  summary: InferOutput<typeof gymSummaryTodayOutput> | null;
  /** Empty without a network. */
  branches: readonly { id: string; name: string }[];
  /** The branches are still on their way, and the copy on this phone knows of several. */
  expectsBranches: boolean;
  reload: () => void;
};

type GymFactsSource = { businessId: string; online: boolean; early: EarlyMembers | null };

/** What the server tells about the gym beside its members. The list does without it. */
export function useGymFacts({ businessId, online, early }: GymFactsSource): GymFacts {
  const summary = useAsync(async () => (online ? readApiOutcome(() => gymApi(businessId).gymSummary.today()) : null), [businessId, online]);
  const branches = useAsync(async () => (online ? readBranches(businessId) : []), [businessId, online]);
  return {
    summary: summary.status === "ready" && summary.data?.ok ? summary.data.data : null,
    branches: branches.status === "ready" ? branches.data : [],
    expectsBranches: branches.status === "loading" && (early?.branchCount ?? 0) > 1,
    reload: () => {
      summary.reload();
      branches.reload();
    },
  };
}

/** Also the closed branches, whose members are still theirs; where the role may not see those, the open ones. */
async function readBranches(businessId: string): Promise<GymFacts["branches"]> {
  const all = await readApiOutcome(() => gymApi(businessId).branches.history());
  if (all.ok) return all.data;
  const open = await readApiOutcome(() => gymApi(businessId).branches.list());
  return open.ok ? open.data : [];
}
