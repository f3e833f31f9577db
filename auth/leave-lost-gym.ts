import { readDbKeyHex } from "@/data/local/scopes/scope-store";
import { storedScopes } from "@/data/local/scopes/stored-scopes";
import { secureStorage } from "@/platform/storage/secure-storage";
import { bindAccount } from "./bind-account";
import type { Account } from "./read-account";

/** Well below the time after which an account counts as unanswered, and the copy would open in its place. */
const PULL_WAIT_MS = 3_000;

/**
 * Whoever was removed from a gym while the application was closed would keep its copy, and open it without a network. So the last gym
 * is pulled once when the account no longer names it: the refusal wipes the copy and counts its unsent saves, as in an open gym.
 */
export async function leaveLostGym({ account, memberships }: Account): Promise<void> {
  const last = await storedScopes(secureStorage).readLastScope();
  if (last?.accountId !== account.id || memberships.some(({ business_id }) => business_id === last.businessId)) return;
  const hasCopy = await readDbKeyHex(last.accountId, last.businessId).catch(() => null);
  if (!hasCopy) return;
  await bindAccount(account.id);
  const pull = import("@/data/local/sync/sync-engine").then((engine) => engine.pullNowBackground(last)).catch(() => undefined);
  await Promise.race([pull, new Promise((resolve) => setTimeout(resolve, PULL_WAIT_MS))]);
}
