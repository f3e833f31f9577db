/*
 * Joins one supplier finance command to a finance attempt, for callers that keep their own entries
 * and host. The attempt, the write and the host go both into `frame`, for drawing, and into
 * `submit`, for sending, so both work on the same attempt.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FinanceWrite } from "@/features/finance/kit/attempt/attempt-core";
import { type FormHost, type PreparedWrite, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { type UseFinanceAttempt, useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import type { SupplierApi } from "./supplier-records";

export type SupplierWrite<Payload> = {
  /** What `AttemptForm` draws the form with. */
  frame: { form: UseFinanceAttempt<Payload>; write: FinanceWrite<Payload>; host: FormHost };
  /** Sends once, or shows what keeps the form from being sent. */
  submit: (prepared: PreparedWrite<Payload>) => void;
};

type SupplierWriteOptions<Payload> = {
  context: Pick<FinanceSectionContext, "accountId" | "businessId">;
  command: string;
  /** The record that is changed. */
  targetId?: string;
  host: FormHost;
  send: (api: SupplierApi, body: Payload & { requestKey: string }) => Promise<unknown>;
};

/** One write of the suppliers section. */
export function useSupplierWrite<Payload extends object>(options: SupplierWriteOptions<Payload>): SupplierWrite<Payload> {
  const { context, command, targetId = "new", host, send } = options;
  const { accountId, businessId } = context;
  const form = useFinanceAttempt<Payload>({ accountId, businessId, command, targetId });
  // `requestKey` comes after the spread, so that a field of that name in the payload could not
  // replace the key handed in with this write.
  const write = (requestKey: string, payload: Payload) => send(requireBusinessApi(businessId).supplierFinance, { ...payload, requestKey });
  // `void` drops what `sendPrepared` returns: a caller learns the outcome from the attempt in
  // `frame` or through `host`, not from `submit`.
  return { frame: { form, write, host }, submit: (prepared) => void sendPrepared(prepared, { form, write, host }) };
}
