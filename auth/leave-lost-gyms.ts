import { readDbKeyHex, readKnownScopes, type Scope } from "@/data/local/scopes/scope-store";
import { bindAccount } from "./bind-account";
import type { Account } from "./read-account";

/** Well below the time after which an account counts as unanswered, and the copy would open in its place. */
const REFUSAL_WAIT_MS = 3_000;

let refusals: Promise<unknown> = Promise.resolve();

/**
 * Whoever was removed from a gym while it was not open would keep its copy, and open it without a network. So the server is asked once
 * for each gym that the account no longer names: its refusal wipes the copy and counts the unsent saves, as in an open gym.
 */
export async function leaveLostGyms({ account, memberships }: Account): Promise<void> {
  const isLost = (scope: Scope) => scope.accountId === account.id && !memberships.some(({ business_id }) => business_id === scope.businessId);
  const lost: Scope[] = [];
  for (const scope of (await readKnownScopes()).filter(isLost)) {
    const hasCopy = await readDbKeyHex(scope.accountId, scope.businessId).catch(() => null);
    if (hasCopy) lost.push(scope);
  }
  if (lost.length === 0) return;
  await bindAccount(account.id);
  refusals = import("@/data/local/sync/sync-engine")
    .then(({ leaveIfRefused }) => Promise.allSettled(lost.map((scope) => leaveIfRefused(scope))))
    .catch(() => undefined);
  await new Promise((resolve) => {
    const timer = setTimeout(resolve, REFUSAL_WAIT_MS);
    void refusals.then(resolve).finally(() => clearTimeout(timer));
  });
}

/** Completes when the server has answered for the lost gyms; over a slow network the account is known long before. */
export function whenLostGymsLeft(): Promise<unknown> {
  return refusals;
}
