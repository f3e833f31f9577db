/*
 * Plays staff who report a payment made by UPI, card terminal or bank transfer, and follows it
 * until it is recorded, refused or given up. It reads what the phone still holds first, since an
 * unclear report has to be retried or dropped before the form takes a new one. The draft and the
 * report hooks run side by side in one opened form: the draft gathers the fields, and its
 * completed input goes to the report. Both the earlier and the new report go through the same send
 * loop.
 */
import { paymentAttemptStore } from "@/features/front-desk/payment/payment-attempt-store";
import { usePaymentReport } from "@/features/front-desk/payment/use-payment-report";
import { useReportDraft } from "@/features/front-desk/payment/use-report-draft";
import { type Errand, pickOne, type Told } from "./errand";
import { minorOf } from "./money-form";
import { openForm } from "./open-form";

/**
 * Reports money that did not come in cash, or ends first what an earlier report left unclear: the phone holds that one also when
 * the application has ended.
 */
export const reportPayment: Errand = async (worker) => {
  const { context, random, mark, amount, notebook, read } = worker;
  const branches = await read((api) => api.branches.list());
  const { members } = await read((api) => api.members.list({}));
  const { id: memberId } = pickOne(worker, members);
  const held = await paymentAttemptStore.forGym(context.accountId, context.businessId).read();
  // The mark goes in as the member's label, which is how a held report is matched to its notebook
  // entry later: its summary.memberLabel is read as the earlier mark.
  const draftFacts = { branches, timezone: "Asia/Kolkata", initialMember: { id: memberId, label: mark } };
  const page = await openForm(() => ({ draft: useReportDraft(draftFacts), report: usePaymentReport(context, held) }));

  /** Sends, and as often again as staff have patience for. */
  const send = async (sent: string, press: () => void) => {
    await page.act(press);
    // Patience counts the retries after the first press. Drawn as 2, it allows three unclear
    // answers in all, and after the third the report is given up.
    for (let patience = random.between(0, 3); ; patience -= 1) {
      const { report } = await page.until(({ report: { view, problem } }) => view.kind !== "form" || (!view.sending && problem));
      const told: Told = report.view.kind === "recorded" ? "recorded" : report.view.kind === "confirm-retry" ? "unclear" : "refused";
      notebook.told(sent, told, report.problem);
      if (told !== "unclear") return;
      if (patience === 0) return notebook.told(sent, "given up");
      await page.act(({ report }) => report.retryFrozen());
    }
  };

  if (held) {
    const earlier = held.summary.memberLabel;
    // Ending the earlier report is the whole errand here: the page closes once send is through,
    // and no new report is begun.
    if (random.chance(0.8)) return send(earlier, () => page.read().report.retryFrozen()).then(page.close);
    notebook.told(earlier, "given up");
    await page.act(({ report }) => report.startAnew());
  }
  const method = random.pick(["upi", "card_terminal", "bank_transfer"]);
  await page.act(({ draft }) => {
    draft.change("method", method);
    draft.change("amountText", amount);
    draft.change("referenceText", mark);
  });
  // The draft may have settled on a branch by itself; one is picked just where the field is still
  // empty.
  if (!page.read().draft.fields.branchId) await page.act(({ draft }) => draft.change("branchId", pickOne(worker, branches).id));
  notebook.begins(mark, { kind: "paymentReports", where: { memberId, method, amountMinor: minorOf(amount), reportedExternalReference: mark } });
  await send(mark, () => {
    // Read at the press, not before, so that complete() sees the fields as last drawn. An
    // incomplete draft throws before anything is submitted.
    const { draft, report } = page.read();
    const complete = draft.complete();
    if (!complete.ok) throw new Error(`The form asks: ${JSON.stringify(complete.errors)}`);
    report.submitFirst(complete.input, complete.summary);
  });
  page.close();
};
