import { askForAccount } from "@/auth/read-account";
import { useAsync } from "@/ui/loading/use-async";
import { readOutcome } from "./read-outcome";

/** The account with its gyms, read for the display alone. `read` is null while the first read runs. */
export function useDisplayAccount() {
  const load = useAsync(() => readOutcome(askForAccount), []);
  return { read: load.status === "ready" ? load.data : null, reload: load.reload };
}
