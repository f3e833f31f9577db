import { notifyWriteSucceeded } from "@/data/local/sync/sync-engine";
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FormHost } from "./attempt-form";

/** For a write that changes what this phone's copy of the gym holds: once saved, it is pulled anew. */
export function pullAfter(host: FormHost, { accountId, businessId }: FinanceSectionContext): FormHost {
  return {
    ...host,
    onChanged: () => {
      host.onChanged();
      notifyWriteSucceeded({ accountId, businessId });
    },
  };
}
