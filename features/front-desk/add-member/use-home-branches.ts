import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import { answerOrCopy } from "@/platform/network/silent-connection";
import { useAsync } from "@/ui/loading/use-async";

type Branches = readonly { id: string; name: string }[];
type Outcome = { ok: true; branches: Branches } | { ok: false; isSignedOut: boolean };
type Gym = { businessId: string; accountId: string; online: boolean };

/** The gym's branches, from the server or from this phone's copy. */
export function useHomeBranches({ businessId, accountId, online }: Gym, retries: number) {
  const read = async (): Promise<Outcome> => {
    const readSaved = () => withScopeReader<Branches>(accountId, businessId, readLocalBranches);
    try {
      const branches = await (online ? answerOrCopy<Branches>(gymApi(businessId).branches.list(), readSaved) : readSaved());
      return branches ? { ok: true, branches } : { ok: false, isSignedOut: false };
    } catch (error) {
      const { code, status } = readFailure(error);
      return { ok: false, isSignedOut: code === "UNAUTHORIZED" || status === 401 };
    }
  };
  return useAsync(read, [businessId, accountId, online, retries]);
}
