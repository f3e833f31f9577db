import { useEffect, useState } from "react";
import type { ApiFailureKind } from "@/api/api-outcome";
import { readAccountSoon } from "@/auth/read-account";
import { withScopeReader } from "@/data/local/readers";
import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { useAnswer } from "@/ui/loading/use-async";
import type { StaffRole } from "./role-rights";

/**
 * - open: by the server's answer, or offline by the copy that this phone holds; then the role is unknown
 * - not-a-member: the account has no place in this gym
 * - failed: refused, or neither answer nor copy
 */
export type GymAccess =
  { status: "open"; accountId: string; online: boolean; role: StaffRole | null } | { status: "not-a-member" } | { status: "failed"; kind: ApiFailureKind };

/**
 * Null while the first check runs. A later check leaves the last answer standing until its own, and follows by itself once the server
 * answers again: an answer that was only late must not cost staff the rest of the day.
 */
export function useGymAccess(businessId: string): { access: GymAccess | null; checkAgain: () => void } {
  const check = useAnswer(() => readGymAccess(businessId), [businessId], isUnanswered);
  const access: GymAccess | null = check.status === "ready" ? check.data : check.status === "error" ? { status: "failed", kind: "unavailable" } : null;
  return { access, checkAgain: check.reload };
}

function isUnanswered(access: GymAccess): boolean {
  return access.status === "open" ? !access.online : access.status === "failed" && scopeAccessForFailure(access.kind) === "fallback";
}

async function readGymAccess(businessId: string): Promise<GymAccess> {
  const me = await readAccountSoon(async () => (await readScopeForBusiness(businessId)) !== null);
  if (me.ok) {
    const { account, memberships } = me.data;
    const membership = memberships.find(({ business_id }) => business_id === businessId);
    return membership ? { status: "open", accountId: account.id, online: true, role: membership.role } : { status: "not-a-member" };
  }
  const saved = scopeAccessForFailure(me.kind) === "fallback" ? await readScopeForBusiness(businessId) : null;
  return saved ? { status: "open", accountId: saved.accountId, online: false, role: null } : { status: "failed", kind: me.kind };
}

/**
 * The same for an open form, which keeps the way it began with: drawn anew for a late answer it would lose what was typed.
 * - denied: no member of this gym, or refused
 * - failed: the server could not be asked, and the phone remembers no scope of this gym
 */
export type ScopeAccessState = { status: "loading" } | { status: "ready"; accountId: string; online: boolean } | { status: "denied" } | { status: "failed" };

export function useScopeAccess(businessId: string): ScopeAccessState {
  const { access } = useGymAccess(businessId);
  const [begun, setBegun] = useState<{ businessId: string; online: boolean } | null>(null);
  if (access?.status === "open" && begun?.businessId !== businessId) setBegun({ businessId, online: access.online });
  const openFor = access?.status === "open" ? access.accountId : null;
  // A browser fetches its database engine at the first use, which must not be the moment at which the network has gone.
  useEffect(() => {
    if (openFor) void withScopeReader(openFor, businessId, () => null);
  }, [openFor, businessId]);
  if (!access) return { status: "loading" };
  if (access.status === "open")
    return { status: "ready", accountId: access.accountId, online: begun?.businessId === businessId ? begun.online : access.online };
  return { status: access.status === "failed" && scopeAccessForFailure(access.kind) === "fallback" ? "failed" : "denied" };
}

/** A refusal never opens the copy on this phone; a server out of reach or out of order does. */
export function scopeAccessForFailure(kind: ApiFailureKind): "fallback" | "denied" {
  return kind === "unavailable" || kind === "server" ? "fallback" : "denied";
}
