/*
 * Reads the branches that the add-member form offers and gives them as a live answer that can be
 * reloaded. Online, the request goes out with the saved copy as its fallback; offline, the saved
 * copy is read straight away.
 */
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import { answerOrCopy } from "@/platform/network/silent-connection";
import { type LiveAnswer, useLiveAnswer } from "@/ui/loading/use-live-answer";

type Branches = readonly { id: string; name: string }[];
type Gym = { businessId: string; accountId: string; online: boolean };

/** The gym's branches, from the server or from this phone's copy. One may close while the form stands open. */
export function useHomeBranches({ businessId, accountId, online }: Gym): LiveAnswer<Branches> {
  const read = async (): Promise<Branches> => {
    const readSaved = () => withScopeReader<Branches>(accountId, businessId, readLocalBranches);
    const branches = await (online ? answerOrCopy<Branches>(gymApi(businessId).branches.list(), readSaved) : readSaved());
    // Having no copy must be a failure. An empty list is truthy and passes, so a gym without
    // branches still gets its form.
    if (!branches) throw new Error("No offline copy for this gym.");
    return branches;
  };
  return useLiveAnswer(() => readApiOutcome(read), [businessId, accountId, online]);
}
