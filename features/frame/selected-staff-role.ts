import { useSyncExternalStore } from "react";
import { knownAccount, subscribeKnownAccount } from "@/auth/read-account";
import type { StaffRole } from "./role-rights";
import { useAccount } from "./use-account";

/**
 * The account's role in the gym, by the last answer of this session, whoever asked for it. Null until there is one, and without a
 * membership there.
 */
export function useSelectedStaffRole(businessId: string | null | undefined): StaffRole | null {
  const account = useSyncExternalStore(subscribeKnownAccount, knownAccount, knownAccount);
  useAccount(Boolean(businessId) && account === null);
  return account?.memberships.find((membership) => membership.business_id === businessId)?.role ?? null;
}
