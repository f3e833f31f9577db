/*
 * Holds the state behind a form that records a change of cash made between sessions. The sessions
 * are narrowed to candidates, the first of which fills the draft. On record, the draft and its
 * prior session pass through checkChange into one write, which calls changeRecord.
 */
import type { CashSession } from "@/features/finance/cash/cash-records";
import { useCashStaff } from "@/features/finance/cash/use-cash-sessions";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useEntries } from "@/features/finance/kit/fields/use-entries";
import { betweenSessionChangeCandidates, type ChangeEntries, checkChange, type NewChange } from "./between-session-changes";

const NOTHING_YET: ChangeEntries = {
  prior: null,
  direction: "addition",
  amountText: "",
  sourceOrDestination: "",
  purpose: "",
  handlerAssignmentId: "",
};

type BetweenSessionChange = { context: CashContext; sessions: readonly CashSession[]; host: FormHost };

export function useBetweenSessionChange({ context, sessions, host }: BetweenSessionChange) {
  const staff = useCashStaff(context.businessId);
  const candidates = betweenSessionChangeCandidates(sessions);
  const { entries, change } = useEntries({ ...NOTHING_YET, prior: candidates[0] ?? null });
  const recording = useCashWrite<NewChange>({ context, command: "cash-between-session-change", targetId: "between-session", host }, (api, body) =>
    api.changeRecord(body),
  );
  // The draft's own session wins over the list, so a refreshed list does not move a half-typed
  // form to another drawer. The fallback serves a draft that holds none; with no candidates
  // either, prior is undefined.
  const prior = entries.prior ?? candidates[0];
  // A refusal may come because the drawer has been opened: its sentence and the entries stay, and never pass to another drawer.
  const closed = prior && !candidates.some(({ id }) => id === prior.id) ? [prior, ...candidates] : candidates;
  // Does nothing without a prior session, as there is nothing to check the entries against.
  const record = () => {
    if (prior) recording.submit(checkChange(entries, prior));
  };
  return { staff, closed, prior, entries, change, recording, record };
}
