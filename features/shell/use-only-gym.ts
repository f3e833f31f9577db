import { useEffect } from "react";
import type { Membership } from "@/auth/read-account";
import { getSelectedBusinessId, setSelectedBusinessId } from "@/auth/selected-gym";
import { decideOnlyGym } from "./decide-only-gym";

/** Selects an account's only gym as soon as its memberships are known, unless one is selected already. */
export function useOnlyGym(memberships: readonly Membership[]): void {
  useEffect(() => {
    const onlyGym = decideOnlyGym(memberships, Date.now());
    if (onlyGym !== null && getSelectedBusinessId() === null) setSelectedBusinessId(onlyGym);
  }, [memberships]);
}
