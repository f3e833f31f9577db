import type { Membership } from "@/auth/read-account";

/** The gym of an account's only membership, once that has started: nobody needs to choose it. */
export function decideOnlyGym(memberships: readonly Pick<Membership, "business_id" | "starts_at">[], nowMs: number): string | null {
  const [only] = memberships;
  if (!only || memberships.length > 1) return null;
  return only.starts_at && Date.parse(only.starts_at) <= nowMs ? only.business_id : null;
}
