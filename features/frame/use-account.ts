import { type ApiOutcome, isUnanswered } from "@/api/api-outcome";
import { hasConnection } from "@/api/has-connection";
import { type Account, knownAccount, readAccount } from "@/auth/read-account";
import { type AsyncState, useAnswer } from "@/ui/loading/use-async";

/** The signed-in account with its gyms. What this session has heard of it stands until the answer; without one it is asked for again. */
export function useAccount(isSignedIn = true): AsyncState<ApiOutcome<Account> | null> {
  const known = isSignedIn ? knownAccount() : null;
  return useAnswer(async () => (isSignedIn ? askAgain() : null), [isSignedIn], isUnanswered, known && { ok: true, data: known });
}

/**
 * One lost answer takes no screen away, and with it what somebody has begun to type there. A screen that opens without a connection
 * says so.
 */
async function askAgain(): Promise<ApiOutcome<Account>> {
  const isConnected = hasConnection();
  const me = await readAccount();
  const known = knownAccount();
  return !me.ok && known && isUnanswered(me) && (await isConnected) ? { ok: true, data: known } : me;
}
