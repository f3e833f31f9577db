/*
 * Joins three online reads for a gym: the account, the summary of today and the money reads. The
 * account gives the role on which the money reads depend, and a summary that arrives first is
 * shown as loading until both are known.
 */
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { askForAccount } from "@/auth/read-account";
import type { FollowUpFacts } from "@/features/home/overview/attention-items";
import { isUnanswered, useMoneyReads } from "@/features/home/overview/use-money-reads";
import { useKnownSoon } from "@/features/home/overview/use-overview";
import { useGymDay } from "@/ui/loading/new-day";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";

type TodaySummary = Awaited<ReturnType<ApiClient["gymSummary"]["today"]>>;

type FollowUps = {
  /** False once the server has said that the account does not belong to this gym. */
  isMember: boolean;
  today: OnlineQueryState<TodaySummary>;
  factsOf: (summary: TodaySummary) => FollowUpFacts;
  money: Pick<ReturnType<typeof useMoneyReads>, "expected" | "isSettled">;
  /** Whether money that the account may see could not be read. */
  isMoneyMissing: boolean;
  reload: () => void;
};

/** The gym's follow-ups, live. */
export function useFollowUps(businessId: string): FollowUps {
  const me = useOnlineQuery(askForAccount, [businessId]);
  // The gym's day is part of the key, so a new day asks for a new summary.
  const today = useOnlineQuery(() => gymApi(businessId).gymSummary.today(), [businessId, useGymDay()]);
  // Empty while the account is loading, when its read failed, and when it has no membership here.
  const role = me.data?.memberships.find(({ business_id }) => business_id === businessId)?.role ?? "";
  const money = useMoneyReads(businessId, role);
  const { gate, isGateKnown, invoices, queue } = money;
  const isLaidOut = useKnownSoon(me.status !== "loading" && isGateKnown);
  // An empty role counts against membership only once the account was read. A summary that is not
  // ready, a failed one included, passes through unchanged.
  return {
    isMember: me.status !== "ready" || role !== "",
    today: isLaidOut || today.status !== "ready" ? today : { ...today, status: "loading", data: null },
    factsOf: (summary) => ({ summary, invoices: invoices.data, queue: queue.data, ...gate }),
    money,
    isMoneyMissing: [invoices, queue].some(isUnanswered),
    reload: () => {
      me.reload();
      today.reload();
      money.reload();
    },
  };
}
