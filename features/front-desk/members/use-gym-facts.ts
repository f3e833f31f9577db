import type { InferOutput } from "valibot";
import { classifyApiError } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import type { gymSummaryTodayOutput } from "@/contracts/gym/gym-summary";
import { useGymDay } from "@/ui/loading/new-day";
import { useOnlineQuery } from "@/ui/loading/online-query";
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
  const summary = useOnlineQuery(() => (online ? gymApi(businessId).gymSummary.today() : null), [businessId, online, useGymDay()]);
  const branches = useOnlineQuery(() => (online ? readBranches(businessId) : NONE), [businessId, online]);
  return {
    summary: summary.data,
    branches: branches.data ?? NONE,
    expectsBranches: branches.status === "loading" && (early?.branchCount ?? 0) > 1,
    reload: () => {
      summary.reload();
      branches.reload();
    },
  };
}

const NONE: GymFacts["branches"] = [];

/** The gym's branches with the closed ones, whose members are still theirs; where the role may not see those, the open ones. */
function readBranches(businessId: string): Promise<GymFacts["branches"]> {
  const { branches } = gymApi(businessId);
  return branches.history().catch((error: unknown) => {
    if (classifyApiError(error) !== "forbidden") throw error;
    return branches.list();
  });
}
