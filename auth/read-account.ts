import { type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import { askOnce } from "@/api/ask-once";
import { accountApi } from "@/api/gym-api";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import type { ApiClient } from "@/api/staff-api";
import { answeredSoon } from "@/platform/network/silent-connection";
import { bindAccount } from "./bind-account";
import { leaveLostGyms } from "./leave-lost-gyms";
import { isSigningOut } from "./staff-session";

/** The signed-in account with its gyms. */
export type Account = Awaited<ReturnType<ApiClient["me"]>>;
export type Membership = Account["memberships"][number];

/**
 * Asks the server who is signed in. This phone is then bound to that account, unless the session has changed meanwhile:
 * a late answer names whoever was signed in before, and so does any answer while a sign-out is under way.
 */
export const askForAccount = askOnce(async (): Promise<Account> => {
  const epoch = getStaffSessionEpoch();
  const me = await accountApi().me();
  const isCurrent = () => epoch === getStaffSessionEpoch() && !isSigningOut();
  if (isCurrent()) await leaveLostGyms(me);
  if (isCurrent()) {
    last = { epoch, me };
    for (const listener of listeners) listener();
    void bindAccount(me.account.id);
  }
  return me;
});

let last: { epoch: number; me: Account } | null = null;
const listeners = new Set<() => void>();

/** The last answer within this session: a screen opens with it while it asks again. */
export function knownAccount(): Account | null {
  return last?.epoch === getStaffSessionEpoch() ? last.me : null;
}

/** Hears of each answer; gives the function that ends it. */
export function subscribeKnownAccount(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function readAccount(): Promise<ApiOutcome<Account>> {
  return readApiOutcome(askForAccount);
}

/** The same for a screen that can show this phone's copy while nothing answers. */
export function readAccountSoon(hasCopy: () => Promise<boolean>): Promise<ApiOutcome<Account>> {
  return readApiOutcome(() => answeredSoon(askForAccount(), hasCopy));
}
