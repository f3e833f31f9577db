import { gymApi } from "@/api/gym-api";
import { forgetInvoiceRegister, readInvoiceRegister } from "@/data/local/invoice-register";
import type { StaffRole } from "@/features/frame/role-rights";
import { type OnlineQueryState, useOnlineQuery } from "@/ui/loading/online-query";
import { financeMoneyGate, type MoneyAccess, type MoneyGate } from "./money-access";
import type { InvoiceAnswer, QueueAnswer } from "./money-cards";

type MoneyReads = {
  gate: MoneyGate;
  /** False until it is known which money the account may see. */
  isGateKnown: boolean;
  /** Ready with null where the gate is closed. */
  invoices: OnlineQueryState<Pick<InvoiceAnswer, "outstandingByCurrency"> | null>;
  queue: OnlineQueryState<QueueAnswer | null>;
  /** Money that the gate has opened and that is on its way. */
  expected: MoneyAccess;
  /** Nothing more will come by itself. */
  isSettled: boolean;
  reload: () => void;
};

/** What members owe and what waits for confirmation, asked for only once the role or the grants open it. */
export function useMoneyReads(businessId: string, role: StaffRole): MoneyReads {
  const readGrants = async () => (role === "owner" ? [] : (await gymApi(businessId).financeCapabilities.mine()).grants);
  const grants = useOnlineQuery(readGrants, [businessId, role]);
  const pending = grants.status === "loading";
  const gate = financeMoneyGate(role, { grants: grants.data ?? [], pending, failed: !pending && grants.status !== "ready" });
  const { access, scopes } = gate;
  const readOutstanding = async () => {
    const { outstandingByCurrency } = await readInvoiceRegister(businessId);
    return { outstandingByCurrency };
  };
  const invoices = useOnlineQuery(async () => (access.outstanding ? readOutstanding() : null), [businessId, access.outstanding, scopes.outstanding]);
  const queue = useOnlineQuery(
    async () => (access.paymentReports ? gymApi(businessId).membershipPayments.queue() : null),
    [businessId, access.paymentReports, scopes.paymentReports],
  );
  const reload = () => {
    forgetInvoiceRegister();
    for (const read of [grants, invoices, queue]) read.reload();
  };
  const expected = { outstanding: access.outstanding && invoices.status === "loading", paymentReports: access.paymentReports && queue.status === "loading" };
  return { gate, isGateKnown: !pending, invoices, queue, expected, isSettled: ![grants, invoices, queue].some(({ status }) => status === "loading"), reload };
}

/** Nobody answered, or only with a fault: asking again may help. */
export function isUnanswered({ status }: OnlineQueryState<unknown>): boolean {
  return status === "offline" || status === "server";
}
