/*
 * Plays what staff do with membership invoices: issuing, voiding, replacing, and billing a period
 * from the member's screen. openPeriod looks for a period whose newest invoice suits the errand,
 * and openInvoice draws one that may be voided. Three errands describe their form to sendMoney;
 * billPeriod drives its page itself, reads the outcome from the notice and keeps the notebook.
 * invoiceOf describes the expected record for all that create an invoice.
 */
import type { Invoice } from "@/features/finance/invoices/invoice";
import { useInvoiceIssue } from "@/features/finance/invoices/use-invoice-issue";
import { useInvoiceVoid } from "@/features/finance/invoices/use-invoice-void";
import { invoicesOfPeriod, isReplaceable } from "@/features/members/invoices/period-invoices";
import { usePeriodInvoicing } from "@/features/members/invoices/use-period-invoicing";
import { sortMemberInvoices } from "@/features/members/member-money";
import type { MemberInvoice } from "@/features/members/record/member-record";
import { type Errand, NothingToDo, pickOne, requireOwner, type Told, type Trace, type Worker } from "./errand";
import { sendMoney } from "./money-form";
import { openForm } from "./open-form";

export const issueInvoice: Errand = async (worker) => {
  const { context, mark } = worker;
  // Undefined means that the period has no invoice yet; one with a voided invoice is left to
  // billPeriod.
  const { invoices, member, period } = await openPeriod(worker, (newest) => newest === undefined);
  await sendMoney(worker, {
    use: (host) => useInvoiceIssue({ context, register: invoices, host }),
    frame: (form) => form,
    // The steps below need the periods, so filling waits until they are no longer loading, even if
    // loading failed.
    isReady: ({ periods }) => periods.status !== "loading",
    fill: [
      ({ finder }) => finder.choose({ id: member.id, label: member.displayName }),
      ({ setEndedReason, setPeriodId }) => {
        setEndedReason(mark);
        setPeriodId(period.id);
      },
      ({ period, reviewIssue }) => {
        // The form could not read them.
        if (!period) throw new NothingToDo();
        reviewIssue();
      },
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
  const { mark } = worker;
  // Comes before the invoice is read, so others than the owner end here without a request.
  requireOwner(worker);
  const invoice = await openInvoice(worker);
  await sendMoney(worker, {
    ...voiding(worker, invoice),
    // The same form as for a plain void; this switches it to also making the replacement that the
    // trace expects.
    open: ({ toggleReplacement }) => toggleReplacement(),
    trace: { kind: "invoices", where: { id: invoice.id, voidReason: mark }, with: invoiceOf(invoice.membershipPeriodId, invoice.id) },
  });
};

/** Issues the invoice of a period, or the one after a voided invoice, from the member's own screen. */
export const billPeriod: Errand = async (worker) => {
  const { random, mark, notebook } = worker;
  const owner = requireOwner(worker);
  const { invoices, member, period, newest: voided } = await openPeriod(worker, (newest) => !newest || isReplaceable(newest));
  const facts = { ...owner, isOwner: true, isArchived: false, homeBranchId: member.homeBranchId, known: { status: "ready", invoices, askedAt: 0 } as const };
  const page = await openForm(() => usePeriodInvoicing(facts));
  await page.act(({ startReason }) => startReason(period.id));
  await page.act(({ changeReason }) => changeReason(period.id, mark));
  // Replacing an invoice needs a review and a confirmation first; a first invoice for the period
  // does not.
  if (voided) {
    await page.act(({ startReview }) => startReview(period.id, voided.id));
    await page.act(({ toggleConfirmed }) => toggleConfirmed());
  }

  // Noted before the first press, so the entry exists even if no answer comes back.
  notebook.begins(mark, invoiceOf(period.id, voided?.id));
  let told: Told = "unclear";
  // Presses again as long as the outcome is unclear. With three presses drawn and a clear answer
  // to the second, the third is not made.
  for (let presses = random.between(1, 4); presses > 0 && told === "unclear"; presses -= 1) {
    if (page.read().register.isStale) await page.read().register.refresh();
    await page.act(({ issue }) => issue(period, voided?.id));
    // A missing notice becomes an empty text, which matches neither pattern and so counts as
    // refused.
    const notice = (await page.until(({ isIssuing }) => !isIssuing)).notice?.text ?? "";
    // The caret binds the first alternative alone: "confirmed:" or "confirmed," counts anywhere in
    // the notice. Success is tested before LEFT_OPEN and wins if both match.
    told = /^(Invoice|Replacement invoice) issued|confirmed[:,]/.test(notice) ? "recorded" : LEFT_OPEN.test(notice) ? "unclear" : "refused";
    notebook.told(mark, told, notice);
  }
  if (told === "unclear") notebook.told(mark, "given up");
  page.close();
};

/** The active invoice may be the one that was sent, or another one. */
const LEFT_OPEN = /could not be confirmed|has an active invoice/;

/**
 * An undefined second argument falls back to null, so billPeriod can pass voided?.id in either
 * case.
 */
function invoiceOf(membershipPeriodId: string, replacesInvoiceId: string | null = null): Trace {
  return { kind: "invoices", where: { membershipPeriodId, replacesInvoiceId } };
}

/** The period of a member whose newest invoice is like this. */
async function openPeriod({ random, read }: Worker, isSuitable: (newest: MemberInvoice | undefined) => boolean) {
  const invoices = sortMemberInvoices((await read((api) => api.membershipInvoices.list())).invoices);
  const { members } = await read((api) => api.members.list({}));
  const first = random.between(0, members.length - 1);
  // Starts at a random member and wraps round: of five members with first at 3, the order is 3, 4,
  // 0, 1, 2. All are tried before giving up.
  for (const member of [...members.slice(first), ...members.slice(0, first)]) {
    const { periods } = await read((api) => api.membershipPeriods.list({ memberId: member.id }));
    for (const period of periods) {
      // Relies on the sorting above to have the newest invoice in front.
      const [newest] = invoicesOfPeriod(invoices, period.id);
      if (isSuitable(newest)) return { invoices, member, period, newest };
    }
  }
  throw new NothingToDo();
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
    use: () => useInvoiceVoid({ context, invoice }),
    frame: (form: Form) => form,
    fill: [({ setReason }: Form) => setReason(mark)],
    press: ({ submit }: Form) => submit(),
  };
}
