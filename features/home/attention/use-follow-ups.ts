import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { askForAccount } from "@/auth/read-account";
import { type AttentionItem, overviewAttentionItems } from "@/features/home/overview/attention-items";
import { financeMoneyGate } from "@/features/home/overview/money-access";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";

type TodaySummary = Awaited<ReturnType<ApiClient["gymSummary"]["today"]>>;

type FollowUps = {
  /** False once the server has said that the account does not belong to this gym. */
  isMember: boolean;
  today: OnlineQueryState<TodaySummary>;
  itemsOf: (summary: TodaySummary) => AttentionItem[];
  /** Whether money that the account may see could not be read. */
  isMoneyMissing: boolean;
  reload: () => void;
};

/** The gym's follow-ups, live. Money is asked for only once the role or the grants open it. */
export function useFollowUps(businessId: string): FollowUps {
  const gym = gymApi(businessId);
  const me = useOnlineQuery(askForAccount, [businessId]);
  const today = useOnlineQuery(() => gym.gymSummary.today(), [businessId]);
  const role = me.data?.memberships.find(({ business_id }) => business_id === businessId)?.role ?? "";

  const grants = useOnlineQuery(async () => (role === "owner" ? [] : (await gym.financeCapabilities.mine()).grants), [businessId, role]);
  const pending = grants.status === "loading";
  const { access, scopes } = financeMoneyGate(role, { grants: grants.data ?? [], pending, failed: !pending && grants.status !== "ready" });

  const invoices = useOnlineQuery(
    async () => (access.outstanding ? gym.membershipInvoices.list() : null),
    [businessId, access.outstanding, scopes.outstanding],
  );
  const queue = useOnlineQuery(
    async () => (access.paymentReports ? gym.membershipPayments.queue() : null),
    [businessId, access.paymentReports, scopes.paymentReports],
  );

  return {
    isMember: me.status !== "ready" || role !== "",
    today,
    itemsOf: (summary) => overviewAttentionItems({ summary, invoices: invoices.data, queue: queue.data, access, scopes }),
    isMoneyMissing: [invoices, queue].some(({ status }) => status === "offline" || status === "server"),
    reload: () => {
      for (const read of [me, today, grants, invoices, queue]) read.reload();
    },
  };
}
