import { useState } from "react";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { expectProfileInfo } from "@/features/finance/kit/business-profile-info";
import type { FinanceGrant } from "@/features/finance/kit/finance-capabilities";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";

type FinanceAccess = {
  grants: OnlineQueryState<{ grants: readonly FinanceGrant[] }>;
  /** From `recheck` until its answer: what was shown under the old rights is hidden. */
  rechecking: boolean;
  recheck: () => void;
};

/** The caller's own finance grants. `reload` of the read keeps the section on screen, `recheck` does not. */
export function useFinanceAccess(businessId: string): FinanceAccess {
  const grants = useOnlineQuery(async () => {
    const [held] = await Promise.all([requireBusinessApi(businessId).financeCapabilities.mine(), expectProfileInfo(businessId)]);
    return held;
  }, [businessId]);
  const [before, setBefore] = useState<typeof grants | null>(null);
  // An answer that comes at once is never seen refreshing, but it is always another state.
  if (before && before !== grants && !grants.refreshing) setBefore(null);
  const recheck = () => {
    setBefore(grants);
    grants.reload();
  };
  return { grants, rechecking: before !== null, recheck };
}
