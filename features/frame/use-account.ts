import type { ApiOutcome } from "@/api/api-outcome";
import { type Account, knownAccount, readAccount } from "@/auth/read-account";
import { type AsyncState, useAsync } from "@/ui/loading/use-async";
import { useAnsweredAgain } from "@/ui/loading/use-outdated";

/** The signed-in account with its gyms. What this session has heard of it stands until the answer; without one it is asked for again. */
export function useAccount(isSignedIn = true): AsyncState<ApiOutcome<Account> | null> {
  const known = isSignedIn ? knownAccount() : null;
  const me = useAsync(async () => (isSignedIn ? readAccount() : null), [isSignedIn], known && { ok: true, data: known });
  useAnsweredAgain(me.reload, me.status === "ready" && me.data?.ok === false && me.data.kind === "unavailable");
  return me;
}
