import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import type { FinanceWrite, FinanceWriteResult } from "@/features/finance/kit/attempt/attempt-core";
import { type FormHost, tellHost } from "@/features/finance/kit/attempt/attempt-form";
import { type UseFinanceAttempt, useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import type { CashCalls, CheckedEntries } from "./cash-records";

export type CashContext = Pick<FinanceSectionContext, "accountId" | "businessId">;

/** `form`, `write` and `host` are what an `AttemptForm` takes. */
type CashWrite<Body> = {
  form: UseFinanceAttempt<Body>;
  write: FinanceWrite<Body>;
  host: FormHost;
  /** Null when the entries were refused and nothing was sent. */
  submit: (entries: CheckedEntries<Body>) => Promise<FinanceWriteResult | null>;
};

type Target = { context: CashContext; command: string; targetId: string; host: FormHost };

/** A money write of the drawer: its form hands in what was entered, and the drawer's screen hears how it ended. */
export function useCashWrite<Body extends object>(
  { context: { accountId, businessId }, command, targetId, host }: Target,
  call: (api: CashCalls, body: Body & { requestKey: string }) => Promise<unknown>,
): CashWrite<Body> {
  const form = useFinanceAttempt<Body>({ accountId, businessId, command, targetId });
  const write: FinanceWrite<Body> = async (requestKey, body) => call(requireBusinessApi(businessId).cashSessions, { ...body, requestKey });
  const submit = async (entries: CheckedEntries<Body>) => {
    if (entries.problem !== undefined) {
      form.setValidation(entries.problem);
      return null;
    }
    const result = await form.send(entries.body, entries.rows, write);
    tellHost(result, host);
    return result;
  };
  return { form, write, host, submit };
}
