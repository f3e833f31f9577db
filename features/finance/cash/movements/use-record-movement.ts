/*
 * Drives the form that records a cash movement: it holds the entries, limits the kind to what the
 * permissions allow and submits the checked payload for the session. For a return it also works
 * out how much of the original outflow is left, from the movements at hand and from a fresh read.
 * These figures go to submit together with the payload.
 */
import type { CashMovement, CashSession } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useEntriesOn } from "@/features/finance/kit/fields/use-entries";
import { checkMovement, eligibleOriginals, type MovementEntries, type NewMovement, offeredMovementKinds } from "./movement-rules";

/**
 * Expense is only the starting value; someone who may not record expenses is moved to another kind
 * below.
 */
const NOTHING_YET: MovementEntries = { kind: "expense", amount: "", description: "", payee: "", originalId: "" };

type RecordMovement = { context: CashContext; session: CashSession; movements: readonly CashMovement[]; host: FormHost };

export function useRecordMovement({ context, session: { id: sessionId, currency, permissions }, movements, host }: RecordMovement) {
  const movement = useCashWrite<NewMovement>({ context, command: "cash-move", targetId: sessionId, host }, (api, body) =>
    api.movementRecord({ sessionId, ...body }),
  );
  // The write comes first because its form's beginsAnew is needed here.
  const { facts: begun, entries: typed, change } = useEntriesOn(NOTHING_YET, { newest: movements, beginsAnew: movement.form.beginsAnew });
  const kinds = offeredMovementKinds(permissions);
  // The typed kind counts only while it is offered. A manager without the right to expenses starts
  // at the first offered kind instead. With no kind at all, the last fallback merely keeps the
  // value defined, since the form then shows its notice unless an attempt exists.
  const kind = kinds.includes(typed.kind) ? typed.kind : (kinds[0] ?? "manual_outflow");
  const entries = { ...typed, kind };
  // Gives what can still be returned of the chosen original: an effective amount of 36000 with
  // 1000 already returned leaves 35000. It is undefined when the list has no eligible original
  // with that id, as for a kind that is no return.
  const leftIn = (listed: readonly CashMovement[]) => {
    const original = eligibleOriginals(kind, listed).find(({ id }) => id === entries.originalId);
    return original && original.effectiveAmountMinor - original.returnedAmountMinor;
  };
  // Fetches the session again when called, so the figure does not rest on the movements already on
  // screen.
  const read = async () => leftIn((await requireBusinessApi(context.businessId).cashSessions.detail({ sessionId })).movements);
  return {
    kinds,
    entries,
    change,
    originals: eligibleOriginals(kind, movements),
    movement,
    // The same remainder is given three times: from the list that useEntriesOn hands back as
    // facts, from the current one, and as a function that reads it anew. The id names the
    // original, so figures for different originals are kept apart.
    record: () =>
      movement.submit(checkMovement(entries, currency, movements), { id: `${entries.originalId} back`, begun: leftIn(begun), newest: leftIn(movements), read }),
  };
}
