import type { ApiOutcome } from "@/api/api-outcome";
import { type Account, knownAccount, readAccount } from "@/auth/read-account";
import { readNetworkState } from "@/platform/network/network-state";
import { type AsyncState, useAsync } from "@/ui/loading/use-async";
import { useAnsweredAgain } from "@/ui/loading/use-outdated";
import { scopeAccessForFailure } from "./use-gym-access";

/** The signed-in account with its gyms. What this session has heard of it stands until the answer; without one it is asked for again. */
export function useAccount(isSignedIn = true): AsyncState<ApiOutcome<Account> | null> {
  const known = isSignedIn ? knownAccount() : null;
  const me = useAsync(async () => (isSignedIn ? askAgain() : null), [isSignedIn], known && { ok: true, data: known });
  useAnsweredAgain(me.reload, me.status === "ready" && me.data?.ok === false && me.data.kind === "unavailable");
  return me;
}

/** One lost answer takes no screen away, and with it what somebody has begun to type there. A phone without a connection says so. */
async function askAgain(): Promise<ApiOutcome<Account>> {
  const me = await readAccount();
  const known = knownAccount();
  if (me.ok || !known || scopeAccessForFailure(me.kind) === "denied") return me;
  const isConnected = await readNetworkState().then(
    ({ connected }) => connected !== false,
    () => true,
  );
  return isConnected ? { ok: true, data: known } : me;
}
