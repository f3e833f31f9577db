import type { CashDirection } from "@/contracts/cash/cash-values";
import type { CashMovement, CashSession } from "@/features/finance/cash/cash-records";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import type { MoneyDraft } from "./verified-money";

/** Where a form finds the movement that its cash was. */
export type Drawer = {
  direction: CashDirection;
  /** Undefined while no branch is chosen: then those of all are there. */
  branchId: string | undefined;
  sessions: OnlineQueryState<readonly CashSession[]>;
  /** Of the chosen session. */
  movements: OnlineQueryState<readonly CashMovement[]>;
};

/** Nothing is read before the form is about cash. */
export function useDrawer(businessId: string, { method, cashSessionId }: MoneyDraft, place: Pick<Drawer, "direction" | "branchId">): Drawer {
  const isCash = method === "cash";
  const cash = () => requireBusinessApi(businessId).cashSessions;
  const sessions = useOnlineQuery(async () => (isCash ? (await cash().list()).sessions : []), [businessId, isCash]);
  const movements = useOnlineQuery(
    async () => (isCash && cashSessionId ? (await cash().detail({ sessionId: cashSessionId })).movements : []),
    [businessId, isCash, cashSessionId],
  );
  return { ...place, sessions, movements };
}

/** Cash on its way to the bank or back pays nobody. */
export function movementsToLink(movements: readonly CashMovement[], direction: CashDirection): CashMovement[] {
  return movements.filter((movement) => movement.direction === direction && !movement.kind.startsWith("deposit_"));
}
