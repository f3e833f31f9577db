import { useEffect, useState } from "react";
import { gymApi } from "@/api/gym-api";
import type { StaffRole } from "@/features/frame/role-rights";
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import { useNewestSummary } from "@/features/home/today/newest-summary";
import { useGymDay } from "@/ui/loading/new-day";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import type { KpiId, MoneyInputs } from "./overview-cards";
import { useMoneyReads } from "./use-money-reads";

type Overview = {
  today: OnlineQueryState<HomeSummary>;
  money: MoneyInputs;
  reads: ReturnType<typeof useMoneyReads>;
  /** Figures whose read is on its way. */
  expected: readonly KpiId[];
};

const LOADING = { status: "loading", data: null } as const;

/** How the gym stands today, live; money only as far as the role or the grants open it. */
export function useOverview(businessId: string, role: StaffRole): Overview {
  const { newest, share } = useNewestSummary();
  const read = useOnlineQuery<HomeSummary>(() => share(() => gymApi(businessId).gymSummary.today()), [businessId, useGymDay()]);
  const reads = useMoneyReads(businessId, role);
  const isLaidOut = useKnownSoon(reads.isGateKnown);
  const today = read.status !== "ready" ? read : isLaidOut ? { ...read, data: newest ?? read.data } : { ...read, ...LOADING };
  const { gate, invoices, queue } = reads;

  const date = today.data?.businessDate;
  const readsCollections = gate.access.paymentReports && date !== undefined;
  const collections = useOnlineQuery(
    async () => (readsCollections ? gymApi(businessId).financeReports.summary({ from: date, to: date }) : null),
    [businessId, date, readsCollections],
  );

  const reload = () => {
    read.reload();
    reads.reload();
    collections.reload();
  };
  useScreenRefreshSlot({ reload });

  const expected: KpiId[] = [];
  if (reads.expected.paymentReports) expected.push("payment-reports");
  if (reads.expected.outstanding) expected.push("outstanding");
  if (gate.access.paymentReports && collections.status === "loading") expected.push("collected");
  return { today, money: { ...gate, invoices: invoices.data, queue: queue.data, collections: collections.data }, reads, expected };
}

const LONGEST_WAIT_MS = 5000;

/** True from the moment at which something is known, or has kept everybody waiting: rows for money are not to push away what is read already. */
export function useKnownSoon(isKnown: boolean): boolean {
  const [isOver, setIsOver] = useState(false);
  if (isKnown && !isOver) setIsOver(true);
  useEffect(() => {
    const timer = setTimeout(() => setIsOver(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  return isOver;
}
