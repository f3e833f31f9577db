import { useEffect, useState } from "react";
import type { FinanceWrite } from "@/features/finance/kit/attempt/attempt-core";
import { type FormHost, type PreparedWrite, sendPrepared } from "@/features/finance/kit/attempt/attempt-form";
import { type UseFinanceAttempt, useFinanceAttempt } from "@/features/finance/kit/attempt/use-finance-attempt";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useIsInFront } from "@/platform/page/in-front";
import { useHeld } from "@/ui/forms/use-held";
import { useLatest } from "@/ui/loading/latest";
import type { ExpenseClaim, SupplierApi, SupplierBill, SupplierCredit } from "./supplier-records";
import type { SupplierSection } from "./use-suppliers-section";

type SupplierForm<Draft, Payload> = {
  draft: Draft;
  change: (part: Partial<Draft>) => void;
  /** Its outcome is open and its sheet closed: the tab then shows the attempt, above the list in which it may stand already. */
  isHeldOutside: boolean;
  /** What `AttemptForm` draws the form with. */
  frame: { form: UseFinanceAttempt<Payload>; write: FinanceWrite<Payload>; host: FormHost };
  /** Sends once, or shows what keeps the form from being sent. `paidId` names the bill, claim or credit that the money is for. */
  submit: (prepared: PreparedWrite<Payload>, paidId?: string | null) => void;
};

type Payable = SupplierBill | ExpenseClaim | SupplierCredit;

type SupplierFormOptions<Draft, Payload> = {
  section: SupplierSection;
  /** Holds the form. */
  sheet: string;
  command: string;
  /** The record that is changed. */
  targetId?: string;
  blank: Draft;
  /** For a choice that clears others. */
  merge?: (draft: Draft, part: Partial<Draft>) => Draft;
  /** What the money may be for. */
  payable?: readonly Payable[];
  send: (api: SupplierApi, body: Payload & { requestKey: string }) => Promise<unknown>;
};

/**
 * One form of the suppliers section with what is entered in it. Once that is saved the form is blank and its sheet closed. A refusal
 * that comes after the sheet was closed opens it again, unless another screen is in front by then: the entries are still there, and
 * the form says why.
 */
export function useSupplierForm<Draft extends object, Payload extends object>({
  section,
  sheet,
  command,
  targetId = "new",
  blank,
  merge = (draft, part) => ({ ...draft, ...part }),
  payable = NOTHING,
  send,
}: SupplierFormOptions<Draft, Payload>): SupplierForm<Draft, Payload> {
  const { accountId, businessId } = section.context;
  const [draft, setDraft] = useState(blank);
  const form = useFinanceAttempt<Payload>({ accountId, businessId, command, targetId });

  const { failure } = form;
  const latest = useLatest(section);
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!failure) return;
    const { openSheet, open } = latest.current;
    if (openSheet === null && isInFront()) open(sheet);
  }, [failure, latest, sheet, isInFront]);

  const write: FinanceWrite<Payload> = (requestKey, payload) => send(requireBusinessApi(businessId).supplierFinance, { ...payload, requestKey });
  const onChanged = () => {
    setDraft(blank);
    section.hostOf(sheet).onChanged();
  };
  const frame = { form, write, host: { onChanged } };
  const begunOn = useHeld(payable, draft !== blank && !form.beginsAnew);
  return {
    draft,
    change: (part) => setDraft((held) => merge(held, part)),
    isHeldOutside: form.attempt !== null && section.openSheet !== sheet,
    frame,
    submit(prepared, paidId) {
      const find = (records: readonly Payable[]) => records.find((record) => idOf(record) === paidId);
      const paid = find(payable);
      if (!paid) return sendPrepared(prepared, frame);
      const read = async () => leftOf(find(await readLike(paid, requireBusinessApi(businessId).supplierFinance)));
      sendPrepared(prepared, frame, { id: idOf(paid), begun: leftOf(find(begunOn)), newest: leftOf(paid), read });
    },
  };
}

const NOTHING: readonly Payable[] = [];

const idOf = (record: Payable) => ("sourcePayoutId" in record ? record.sourcePayoutId : record.id);

function leftOf(record: Payable | undefined): number | undefined {
  if (!record || "sourcePayoutId" in record) return record?.remainingAmountMinor;
  // What a bill owes may not be known yet.
  return "paidAmountMinor" in record ? -record.paidAmountMinor - record.appliedAmountMinor : record.outstandingAmountMinor;
}

async function readLike(record: Payable, { bills, claims, credits }: SupplierApi): Promise<readonly Payable[]> {
  if ("sourcePayoutId" in record) return (await credits.list()).credits;
  return "paidAmountMinor" in record ? (await bills.list()).bills : (await claims.list()).claims;
}
