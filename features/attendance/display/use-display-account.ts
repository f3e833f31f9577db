import { readApiOutcome } from "@/api/api-outcome";
import { askForAccount, knownAccount } from "@/auth/read-account";
import { useAsync } from "@/ui/loading/use-async";

/** The account with its gyms, read for the display alone. `read` is null while the first read of this session runs. */
export function useDisplayAccount() {
  const known = knownAccount();
  const load = useAsync(() => readApiOutcome(askForAccount), [], known && { ok: true, data: known });
  return { read: load.status === "ready" ? load.data : null, reload: load.reload };
}
