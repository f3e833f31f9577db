/*
 * Holds the form that opens a drawer session: the branches to choose from, the entries and the
 * write. `open` has `checkOpening` turn the entries into a prepared write, which then goes out
 * through `useCashWrite`.
 */
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useEntries } from "@/features/finance/kit/fields/use-entries";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { checkOpening, type NewSession, OPENING_SOURCES, type OpeningEntries } from "./opening-rules";
import { type CashContext, useCashWrite } from "./use-cash-write";

const NOTHING_YET: OpeningEntries = { branchId: "", opening: "unspecified", amount: "", preset: OPENING_SOURCES[0], source: "" };

export function useOpenSession({ context, currency, host }: { context: CashContext; currency: string; host: FormHost }) {
  const { businessId } = context;
  const branches = useOnlineQuery(() => requireBusinessApi(businessId).branches.list(), [businessId]);
  const { entries, change } = useEntries(NOTHING_YET);
  // A session has no id before it is opened, so a fixed word stands as the target.
  const opening = useCashWrite<NewSession>({ context, command: "cash-open", targetId: "new", host }, (api, session) => api.open(session));
  // While the branches are not there yet, the check runs against an empty list instead of failing
  // on null.
  const open = () => opening.submit(checkOpening(entries, currency, branches.data ?? []));
  return { branches, entries, change, opening, open };
}
