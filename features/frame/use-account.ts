import { useSyncExternalStore } from "react";
import { type ApiOutcome, isUnanswered } from "@/api/api-outcome";
import { hasConnection } from "@/api/has-connection";
import { type Account, knownAccount, readAccount, subscribeKnownAccount } from "@/auth/read-account";
import { type AsyncState, useAnswer } from "@/ui/loading/use-async";

/**
 * The signed-in account with its gyms. What this session has heard of it stands until the answer; without one it is asked for again. A
 * screen that stays open follows what any other one hears later, such as a gym's new name.
 */
export function useAccount(isSignedIn = true): AsyncState<ApiOutcome<Account> | null> {
  const newest = useSyncExternalStore(subscribeKnownAccount, knownAccount, knownAccount);
  const known = isSignedIn && newest ? ({ ok: true, data: newest } as const) : null;
  const me = useAnswer(async () => (isSignedIn ? askAgain() : null), [isSignedIn], isUnanswered, known);
  return known && me.status === "ready" && me.data?.ok ? { ...me, data: known } : me;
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
