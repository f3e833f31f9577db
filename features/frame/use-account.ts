import { type ApiOutcome, isUnanswered } from "@/api/api-outcome";
import { type Account, knownAccount, readAccount } from "@/auth/read-account";
import { readNetworkState } from "@/platform/network/network-state";
import { type AsyncState, useAnswer } from "@/ui/loading/use-async";

/** The signed-in account with its gyms. What this session has heard of it stands until the answer; without one it is asked for again. */
export function useAccount(isSignedIn = true): AsyncState<ApiOutcome<Account> | null> {
  const known = isSignedIn ? knownAccount() : null;
  return useAnswer(async () => (isSignedIn ? askAgain() : null), [isSignedIn], isUnanswered, known && { ok: true, data: known });
}

/** One lost answer takes no screen away, and with it what somebody has begun to type there. A phone without a connection says so. */
async function askAgain(): Promise<ApiOutcome<Account>> {
  const me = await readAccount();
  const known = knownAccount();
  if (me.ok || !known || !isUnanswered(me)) return me;
  const isConnected = await readNetworkState().then(
    ({ connected }) => connected !== false,
    () => true,
  );
  return isConnected ? { ok: true, data: known } : me;
}
