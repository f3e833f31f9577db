/*
 * Ties the attempt state of one drawer command to the API call that carries it out. A form calls
 * `submit` with its prepared write, `sendPrepared` receives that along with `form` and `write`,
 * and `write` adds the request key to the body before the call.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FinanceWrite } from "@/features/finance/kit/attempt/attempt-core";
import { type FormHost, type PreparedWrite, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import type { Remainder } from "@/features/finance/kit/attempt/look-first";
import { type UseFinanceAttempt, useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import type { CashCalls } from "./cash-records";

export type CashContext = Pick<FinanceSectionContext, "accountId" | "businessId">;

/** `form`, `write` and `host` are what an `AttemptForm` takes. */
type CashWrite<Body> = {
  form: UseFinanceAttempt<Body>;
  write: FinanceWrite<Body>;
  host: FormHost;
  submit: (prepared: PreparedWrite<Body>, remainder?: Remainder) => void;
};

type Target = { context: CashContext; command: string; targetId: string; host: FormHost };

/** A money write of the drawer: its form hands in what was entered, and the drawer's screen hears how it ended. */
export function useCashWrite<Body extends object>(
  { context: { accountId, businessId }, command, targetId, host }: Target,
  call: (api: CashCalls, body: Body & { requestKey: string }) => Promise<unknown>,
): CashWrite<Body> {
  // These four values name the attempt, so two different writes must not share both command and
  // target within a business.
  const form = useFinanceAttempt<Body>({ accountId, businessId, command, targetId });
  // `requestKey` is spread last, so it wins over a field of that name in the body. Being async,
  // the function turns an error thrown by `requireBusinessApi` into a rejected promise.
  const write: FinanceWrite<Body> = async (requestKey, body) => call(requireBusinessApi(businessId).cashSessions, { ...body, requestKey });
  return { form, write, host, submit: (prepared, remainder) => sendPrepared(prepared, { form, write }, remainder) };
}
