import type { FinanceWrite, FinanceWriteResult } from "@/features/finance/kit/attempt/attempt-core";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import type { UseFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { amountText, parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { Told, Trace, Worker } from "./errand";
import { type OpenForm, openForm } from "./open-form";

// biome-ignore lint/suspicious/noExplicitAny: each form has a body of its own
type Frame = { form: UseFinanceAttempt<any>; write: FinanceWrite<any> };

type MoneyForm<Form> = {
  use: (host: FormHost) => Form;
  /** What an `AttemptForm` draws it with. */
  frame: (form: Form) => Frame;
  /** Where it is one of several in its screen. */
  open?: (form: Form) => unknown;
  /** Whether all is read that the next hand needs. */
  isReady?: (form: Form) => boolean;
  /** One after the other, as fingers do. */
  fill?: ((form: Form) => unknown)[];
  press: (form: Form) => unknown;
  trace: Trace;
};

/** The unclear requests of each worker on this phone, each with the way back to its form. */
const held = new Map<string, { mark: string; retry: (worker: Worker) => Promise<void> }>();

/** Fills a form of the money areas and sends it, or ends first what an earlier one left unclear. */
export async function sendMoney<Form>(worker: Worker, money: MoneyForm<Form>): Promise<void> {
  const { frame, isReady = () => true, fill = [], press, trace } = money;
  const { mark, notebook, random } = worker;
  const page = await openMoneyForm(money);
  const readForm = () => frame(page.read()).form;
  const { attempt, startNew } = readForm();
  if (attempt) {
    const earlier = held.get(attempt.requestKey)!;
    if (random.chance(0.8)) return earlier.retry(worker);
    notebook.told(earlier.mark, "given up");
    held.delete(attempt.requestKey);
    await page.act(startNew);
  }
  for (const hand of fill) {
    await page.until(isReady);
    await page.act(hand);
  }
  await page.until(isReady);

  await worker.meanwhile();
  notebook.begins(mark, trace);
  press(page.read());
  await page.until(() => readForm().attempt || readForm().validation);
  if (readForm().validation) throw new Error(`The form asks: ${readForm().validation}`);
  await page.until(() => readForm().attempt?.state !== "pending");
  const { attempt: left, failure } = readForm();
  if (left) held.set(left.requestKey, { mark, retry: ({ notebook }) => retry(money, mark, notebook.told) });
  notebook.told(mark, left ? "unclear" : failure ? "refused" : "recorded", failure?.message);
  page.close();
}

/** What is left, or a part of it, as it is typed. */
export function partOf({ random }: Worker, leftMinor: number): string {
  return amountText(random.chance(0.5) ? leftMinor : random.between(1, leftMinor));
}

/** The same, and now and then too much. */
export function someOf(worker: Worker, leftMinor: number): string {
  return leftMinor > 0 && worker.random.chance(0.9) ? partOf(worker, leftMinor) : worker.amount;
}

export const minorOf = (amount: string) => parseRupeesToMinor(amount)!;

const host = { onChanged: () => undefined };

async function openMoneyForm<Form>({ use, open }: MoneyForm<Form>): Promise<OpenForm<Form>> {
  const page = await openForm(() => use(host));
  if (open) await page.act(open);
  return page;
}

async function retry<Form>(money: MoneyForm<Form>, mark: string, tell: Worker["notebook"]["told"]): Promise<void> {
  const { frame } = money;
  const page = await openMoneyForm(money);
  const { form, write } = frame(page.read());
  const key = form.attempt!.requestKey;
  const result = await form.retry(write);
  if (result !== "ambiguous") held.delete(key);
  await page.act(() => undefined);
  tell(mark, TOLD[result], frame(page.read()).form.failure?.message);
  page.close();
}

const TOLD: Record<FinanceWriteResult, Told> = { ok: "recorded", definite: "refused", ambiguous: "unclear", pending: "unclear" };

/** Sends everything again that is still unclear. */
export async function retryAll(worker: Worker): Promise<void> {
  for (const { retry } of [...held.values()]) await retry(worker);
}
