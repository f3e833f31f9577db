/*
 * Holds together the form for a cash change between two sessions: its entries, the session that
 * the change follows, the staff list and the write. `record` checks the entries against the chosen
 * session and submits the result through `useCashWrite`.
 */
import type { FormHost } from "@/features/finance/kit/attempt-form";
import { betweenSessionChangeCandidates, type ChangeEntries, checkChange, type NewChange } from "./between-session-changes";
import type { CashSession } from "./cash-records";
import { useCashStaff } from "./use-cash-sessions";
import { type CashContext, useCashWrite } from "./use-cash-write";
import { useEntries } from "./use-entries";

const NOTHING_YET: ChangeEntries = {
  priorSessionId: "",
  direction: "addition",
  amountText: "",
  sourceOrDestination: "",
  purpose: "",
  handlerAssignmentId: "",
};

type BetweenSessionChange = { context: CashContext; sessions: readonly CashSession[]; host: FormHost };

export function useBetweenSessionChange({ context, sessions, host }: BetweenSessionChange) {
  const staff = useCashStaff(context.businessId);
  const { entries, change } = useEntries(NOTHING_YET);
  const recording = useCashWrite<NewChange>({ context, command: "cash-between-session-change", targetId: "between-session", host }, (api, body) =>
    api.changeRecord(body),
  );
  const candidates = betweenSessionChangeCandidates(sessions);
  // If no candidate has the chosen id, for instance because that session has since left the
  // candidates, the first one takes its place. Without candidates `prior` is undefined, and
  // `record` then does nothing.
  const prior = candidates.find(({ id }) => id === entries.priorSessionId) ?? candidates[0];
  const record = () => {
    if (prior) void recording.submit(checkChange(entries, prior));
  };
  return { staff, candidates, prior, entries, change, recording, record };
}
