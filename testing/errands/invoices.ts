import type { Invoice } from "@/features/finance/invoices/invoice";
import { useInvoiceIssue } from "@/features/finance/invoices/use-invoice-issue";
import { useInvoiceVoid } from "@/features/finance/invoices/use-invoice-void";
import { sortMemberInvoices } from "@/features/members/invoices/member-money";
import { invoicesOfPeriod, isReplaceable } from "@/features/members/invoices/period-invoices";
import { usePeriodInvoicing } from "@/features/members/invoices/use-period-invoicing";
import { type Errand, NothingToDo, pickOne, type Told, type Trace, type Worker } from "./errand";
import { sendMoney } from "./money-form";
import { openForm } from "./open-form";

export const issueInvoice: Errand = async (worker) => {
  const { context, mark } = worker;
  const { invoices, member, periods } = await openMemberMoney(worker);
  const period = pickOne(
    worker,
    periods.filter(({ id }) => invoicesOfPeriod(invoices, id).length === 0),
  );
  await sendMoney(worker, {
    use: (host) => useInvoiceIssue({ context, register: invoices, signal: 0, host }),
    frame: (form) => form,
    isReady: ({ periods }) => periods.status !== "loading",
    fill: [
      ({ finder }) => finder.choose({ id: member.id, label: member.displayName }),
      ({ setEndedReason, setPeriodId }) => {
        setEndedReason(mark);
        setPeriodId(period.id);
      },
      ({ reviewIssue }) => reviewIssue(),
    ],
    press: ({ confirm }) => confirm(),
    trace: invoiceOf(period.id),
  });
};

export const voidInvoice: Errand = async (worker) => {
  const { mark } = worker;
  const invoice = await openInvoice(worker);
  await sendMoney(worker, {
    ...voiding(worker, invoice),
    trace: { kind: "invoices", where: { id: invoice.id, voidReason: mark } },
  });
};

/** Voids an invoice and puts another one in its place. */
export const replaceInvoice: Errand = async (worker) => {
  const { context, mark } = worker;
  if (context.role !== "owner") throw new NothingToDo();
  const invoice = await openInvoice(worker);
  await sendMoney(worker, {
    ...voiding(worker, invoice),
    open: ({ toggleReplacement }) => toggleReplacement(),
    trace: { kind: "invoices", where: { id: invoice.id, voidReason: mark }, with: invoiceOf(invoice.membershipPeriodId, invoice.id) },
  });
};

/** Issues the invoice of a period, or the one after a voided invoice, from the member's own screen. */
export const billPeriod: Errand = async (worker) => {
  const { context, random, mark, notebook } = worker;
  if (context.role !== "owner") throw new NothingToDo();
  const { invoices: initialInvoices, periods } = await openMemberMoney(worker);
  const newestOf = (periodId: string) => invoicesOfPeriod(initialInvoices, periodId)[0];
  const period = pickOne(
    worker,
    periods.filter(({ id }) => !newestOf(id) || isReplaceable(newestOf(id)!)),
  );
  const voided = newestOf(period.id);
  const facts = { ...context, isOwner: true, isArchived: false, initialInvoices, registerAccessDenied: false, onChanged: () => undefined };
  const page = await openForm(() => usePeriodInvoicing(facts));
  await page.act(({ startReason }) => startReason(period.id));
  await page.act(({ changeReason }) => changeReason(period.id, mark));
  if (voided) {
    await page.act(({ startReview }) => startReview(period.id, voided.id));
    await page.act(({ toggleConfirmed }) => toggleConfirmed());
  }

  notebook.begins(mark, invoiceOf(period.id, voided?.id));
  let told: Told = "unclear";
  for (let presses = random.between(1, 4); presses > 0 && told === "unclear"; presses -= 1) {
    if (page.read().register.isStale) await page.read().register.refresh();
    await page.act(({ issue }) => issue(period, voided?.id));
    const { notice } = await page.until(({ isIssuing }) => !isIssuing);
    told = /^(Invoice|Replacement invoice) issued|confirmed[:,]/.test(notice) ? "recorded" : LEFT_OPEN.test(notice) ? "unclear" : "refused";
    notebook.told(mark, told, notice);
  }
  if (told === "unclear") notebook.told(mark, "given up");
  page.close();
};

/** The active invoice may be the one that was sent, or another one. */
const LEFT_OPEN = /could not be confirmed|has an active invoice/;

function invoiceOf(membershipPeriodId: string, replacesInvoiceId: string | null = null): Trace {
  return { kind: "invoices", where: { membershipPeriodId, replacesInvoiceId } };
}

async function openMemberMoney(worker: Worker) {
  const { read } = worker;
  const { invoices } = await read((api) => api.membershipInvoices.list());
  const { members } = await read((api) => api.members.list({}));
  const member = pickOne(worker, members);
  const { periods } = await read((api) => api.membershipPeriods.list({ memberId: member.id }));
  return { invoices: sortMemberInvoices(invoices), member, periods };
}

async function openInvoice(worker: Worker): Promise<Invoice> {
  const { invoices } = await worker.read((api) => api.membershipInvoices.list());
  return pickOne(
    worker,
    invoices.filter(({ canVoid }) => canVoid),
  );
}

function voiding({ context, mark }: Worker, invoice: Invoice) {
  type Form = ReturnType<typeof useInvoiceVoid>;
  return {
    use: (host: Parameters<typeof useInvoiceVoid>[0]["host"]) => useInvoiceVoid({ context, invoice, host }),
    frame: (form: Form) => form,
    fill: [({ setReason }: Form) => setReason(mark)],
    press: ({ submit }: Form) => submit(),
  };
}
