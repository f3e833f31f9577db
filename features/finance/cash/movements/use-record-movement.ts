import type { CashMovement, CashSession } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useEntries } from "@/features/finance/kit/fields/use-entries";
import { checkMovement, eligibleOriginals, type MovementEntries, type NewMovement, offeredMovementKinds } from "./movement-rules";

const NOTHING_YET: MovementEntries = { kind: "expense", amount: "", description: "", payee: "", originalId: "" };

type RecordMovement = { context: CashContext; session: CashSession; movements: readonly CashMovement[]; host: FormHost };

export function useRecordMovement({ context, session: { id: sessionId, currency, permissions }, movements, host }: RecordMovement) {
  const { entries: typed, change } = useEntries(NOTHING_YET);
  const kinds = offeredMovementKinds(permissions);
  const kind = kinds.includes(typed.kind) ? typed.kind : (kinds[0] ?? "manual_outflow");
  const entries = { ...typed, kind };
  const movement = useCashWrite<NewMovement>({ context, command: "cash-move", targetId: sessionId, host }, (api, body) =>
    api.movementRecord({ sessionId, ...body }),
  );
  return {
    kinds,
    entries,
    change,
    originals: eligibleOriginals(kind, movements),
    movement,
    record: () => movement.submit(checkMovement(entries, currency, movements)),
  };
}
