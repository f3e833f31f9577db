import { type CashDirection, PAYING_MOVEMENT_KINDS } from "@/contracts/cash/cash-values";
import type { CashMovement, CashSession } from "@/features/finance/cash/cash-records";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import type { MoneyDraft } from "./verified-money";

/** Where a form finds the movement that its cash was. */
export type Drawer = {
  direction: CashDirection;
  /** Undefined while no branch is chosen, or where that of any may have paid: then those of all are there. */
  branchId?: string | undefined;
  sessions: OnlineQueryState<readonly CashSession[]>;
  /** Of the chosen session: those that may have been the payment. */
  movements: OnlineQueryState<readonly CashMovement[]>;
};

/** Nothing is read before the form is about cash. */
export function useDrawer(businessId: string, { method, cashSessionId }: MoneyDraft, place: Pick<Drawer, "direction" | "branchId">): Drawer {
  const isCash = method === "cash";
  const cash = () => requireBusinessApi(businessId).cashSessions;
  const sessions = useOnlineQuery(async () => (isCash ? (await cash().list()).sessions : []), [businessId, isCash]);
  const movements = useOnlineQuery(
    async () => (isCash && cashSessionId ? movementsToLink((await cash().detail({ sessionId: cashSessionId })).movements, place.direction) : []),
    [businessId, isCash, cashSessionId, place.direction],
  );
  return { ...place, sessions, movements };
}

/**
 * Each with what is left of it; a service that doesn't tell refuses what is too much. A recording error pays nobody, nor does what
 * came back or was paid to others.
 */
export function movementsToLink(movements: readonly CashMovement[], direction: CashDirection): CashMovement[] {
  return movements
    .filter((movement) => movement.direction === direction && PAYING_MOVEMENT_KINDS.includes(movement.kind))
    .map((movement) => ({ ...movement, amountMinor: movement.unlinkedAmountMinor ?? movement.effectiveAmountMinor - movement.returnedAmountMinor }))
    .filter(({ amountMinor }) => amountMinor > 0);
}
