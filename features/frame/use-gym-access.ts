import { useEffect } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { confirmOnlineSessionAccount } from "@/data/local/scope-wipes";
import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { subscribeAnswered } from "@/platform/network/silent-connection";
import { useAsync } from "@/ui/loading/use-async";
import { readMeSoon } from "./read-me";
import type { StaffRole } from "./role-tables";

/**
 * - open: by the server's answer, or offline by the copy that this phone holds; then the role is unknown
 * - not-a-member: the account has no place in this gym
 * - failed: refused, or neither answer nor copy
 */
export type GymAccess =
  { status: "open"; accountId: string; online: boolean; role: StaffRole | null } | { status: "not-a-member" } | { status: "failed"; kind: ApiFailureKind };

/** Null while the first check runs. A later check leaves the last answer standing until its own. */
export function useGymAccess(businessId: string): { access: GymAccess | null; checkAgain: () => void } {
  const check = useAsync(() => readGymAccess(businessId), [businessId]);
  const access: GymAccess | null = check.status === "ready" ? check.data : check.status === "error" ? { status: "failed", kind: "unavailable" } : null;
  const { reload: checkAgain } = check;
  // Without a network the copy stays in use for good. Where the answer was only late, it must not cost staff the rest of the day.
  const isStandIn = access?.status === "open" && !access.online;
  useEffect(() => (isStandIn ? subscribeAnswered(checkAgain) : undefined), [isStandIn, checkAgain]);
  return { access, checkAgain };
}

/** A refusal never opens the copy on this phone; a server out of reach or out of order does. */
async function readGymAccess(businessId: string): Promise<GymAccess> {
  const epoch = getStaffSessionEpoch();
  const me = await readMeSoon();
  if (me.ok) {
    const { account, memberships } = me.data;
    // A late answer may name whoever was signed in before.
    if (epoch === getStaffSessionEpoch()) void confirmOnlineSessionAccount(account.id).catch(() => undefined);
    const membership = memberships.find(({ business_id }) => business_id === businessId);
    return membership ? { status: "open", accountId: account.id, online: true, role: membership.role } : { status: "not-a-member" };
  }
  const saved = me.kind === "unavailable" || me.kind === "server" ? await readScopeForBusiness(businessId) : null;
  return saved ? { status: "open", accountId: saved.accountId, online: false, role: null } : { status: "failed", kind: me.kind };
}
