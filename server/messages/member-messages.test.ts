/*
 * Checks the message drafts that staff write for a member and the WhatsApp reminders with their
 * consent and settings. The drafts are judged by phrases in the finished text, so a change of
 * wording can break these tests. Periods and reminders are put directly into the records, while
 * invoices, payments and settings go through the owner's calls. Request keys are random, so no
 * call is taken for a repeat of another.
 */
import { randomUUID } from "node:crypto";
import { reminders } from "@/server/records/messages/reminders";
import { gym, owner, reception, server } from "@/server/testing/sample-gym";

test("every purpose has a text in every language, and the twenty-first draft of a day is refused", async () => {
  const member = gym.member();
  const purposes = ["renewal_reminder", "payment_due", "welcome", "birthday", "missed_you", "plan_expired", "custom"] as const;
  // A set, so that equal texts count once.
  const texts = new Set<string>();
  const draft = async (purpose: (typeof purposes)[number], language: "en" | "hi" | "hinglish") =>
    texts.add((await reception.api.messageDrafts.draft({ memberId: member.id, purpose, language })).text);
  for (const purpose of purposes) await draft(purpose, "en");
  for (const purpose of purposes) await draft(purpose, "hi");
  // Leaves out the first purpose, the renewal reminder, to stop at 7 + 7 + 6 = 20 drafts, the
  // day's limit.
  for (const purpose of purposes.slice(1)) await draft(purpose, "hinglish");
  // A reminder of the membership's end and a word to whoever has none are the same while its dates are.
  expect(texts.size).toBe(18);
  for (const text of texts) expect(text).toContain("Leela");
  // The twenty-first draft. Its purpose and language were accepted earlier, so only the number can
  // be the reason for the refusal.
  await expect(draft("welcome", "en")).rejects.toMatchObject({ code: "TOO_MANY_REQUESTS", status: 429 });
});

test.each([
  { membership: "one that goes on", lastValidDate: "2099-12-31", says: "ends on 31 December 2099" },
  { membership: "one that is over", lastValidDate: "2026-02-28", says: "ended on 28 February 2026" },
  { membership: "none yet", lastValidDate: null, says: "you have no membership" },
])("whatever the purpose, a draft is true of $membership", async ({ lastValidDate, says }) => {
  // Fixes today between the dates of the cases, so that 2099 lies ahead and 2026 behind.
  server.service.clock.set("2031-03-04T06:00:00Z");
  const member = gym.member();
  if (lastValidDate) gym.period(member.id, { startDate: "2026-02-01", lastValidDate });
  // Both purposes must state the same fact, even where the purpose itself supposes something else,
  // such as an expired plan for a membership that still runs.
  for (const purpose of ["plan_expired", "renewal_reminder"] as const)
    expect((await reception.api.messageDrafts.draft({ memberId: member.id, purpose, language: "en" })).text).toContain(says);
});

test("a draft asks for all that a member owes and has not paid, also where no invoice has taken it yet, and of nobody who owes nothing", async () => {
  const { id: memberId } = gym.member();
  const text = async () => (await owner.api.messageDrafts.draft({ memberId, purpose: "payment_due", language: "en" })).text;
  // Nothing is owed yet, so the text speaks of a payment only with an "if" and names no amount.
  expect(await text()).toContain("if a payment for your membership");
  // The words in the list only tell the rounds apart. Two periods with an invoice of ₹1,500.00
  // each make the ₹3,000.00 below.
  for (const _ of ["this period", "the next"])
    await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(memberId).id, requestKey: randomUUID() });
  expect(await text()).toContain("₹3,000.00 of your membership");

  // The amount is in minor units, so 200,000 is ₹2,000.00.
  const money = { amountMinor: 200_000, currency: "INR", method: "cash", reportedMoneyAt: null, reportedExternalReference: null } as const;
  const { report } = await owner.api.membershipPayments.report({ ...money, memberId, receivingBranchId: gym.branchId, requestKey: randomUUID() });
  // The payment is only reported, not confirmed, yet the draft already asks for 3,000 - 2,000 =
  // 1,000.
  expect(await text()).toContain("₹1,000.00 of your membership");
  const noEvidence = { evidenceKind: null, evidenceReference: null, receivingEndpointId: null, externalReference: null };
  // The whole payment is kept as an advance and allocated to no invoice. The invoices stay open in
  // full, and the draft must still take the advance off.
  const kept = { reportedPortionMinor: 200_000, paymentAmountMinor: 200_000, retainedAdvanceMinor: 200_000, allocations: [], actualMoneyAt: null };
  await owner.api.membershipPayments.confirm({ ...kept, ...noEvidence, reportId: report.id, requestKey: randomUUID() });
  // The same amount as before: confirming must neither take the payment off twice nor bring the
  // debt back.
  expect(await text()).toContain("₹1,000.00 of your membership");
});

test.each([
  { rule: "a right over payments at the invoice's branch", right: "finance.payment.report_pending", here: true, told: true },
  { rule: "a right over invoices there", right: "membership_invoices.read", here: true, told: true },
  { rule: "the same right at another branch", right: "membership_invoices.read", here: false, told: false },
  { rule: "a right over the drawer", right: "finance.cash_session.manage", here: true, told: false },
] as const)("a draft names the amount that is due to whoever holds $rule: $told", async ({ right, here, told }) => {
  const { id: memberId } = gym.member();
  await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(memberId).id, requestKey: randomUUID() });
  // Takes all rights away first, so that the one granted next alone decides the outcome.
  gym.withoutRights(reception);
  // A random id stands for a branch other than the invoice's.
  gym.grant(reception, right, here ? gym.branchId : randomUUID());
  const { text } = await reception.api.messageDrafts.draft({ memberId, purpose: "payment_due", language: "en" });
  // Whoever may not see the amount still gets a usable text, which says that something is due
  // without the figure.
  expect(text).toContain("still due");
  expect(text.includes("1,500")).toBe(told);
});

test("a member agrees until somebody records the opposite, and a new number asks anew", async () => {
  const member = gym.member();
  const { getConsent, setConsent, clearConsent } = owner.api.whatsappReminders;
  // Nobody has recorded anything yet. The member counts as agreeing, and the missing date shows
  // that this is only the starting assumption.
  expect(await getConsent({ memberId: member.id })).toMatchObject({ optedIn: true, optedInAt: null, needsReconsent: false });
  expect(await reception.api.whatsappReminders.clearConsent({ memberId: member.id })).toMatchObject({ optedIn: false });
  // Reception may record a refusal, as the step before shows, but not an agreement.
  await expect(reception.api.whatsappReminders.setConsent({ memberId: member.id })).rejects.toMatchObject({ status: 403 });
  expect(await setConsent({ memberId: member.id })).toMatchObject({ optedIn: true, optedOutAt: null });
  // Spreads the member with the same id, so this replaces the record with one that has another
  // phone number. The consent given above belonged to the old number.
  gym.member({ ...member, phone: "+919811111111" });
  expect(await getConsent({ memberId: member.id })).toMatchObject({ needsReconsent: true, reconsentReason: "phone_changed" });
  gym.member({ ...member, phone: null });
  expect(await clearConsent({ memberId: member.id })).toMatchObject({ reconsentReason: "no_phone" });
});

test("a reminder that waits is skipped once its kind is switched off, or the member has paid or renewed", async () => {
  const { id: memberId } = gym.member();
  // The reminders are dated 06:00, and the periods added further down 07:00, so those come after
  // the reminders.
  const waits = {
    memberId,
    status: "queued",
    attempts: 0,
    lastError: null,
    createdAt: "2031-03-04T06:00:00.000Z",
    updatedAt: "2031-03-04T06:00:00.000Z",
  } as const;
  const { invoice } = await owner.api.membershipInvoices.issue({ membershipPeriodId: gym.period(memberId).id, requestKey: randomUUID() });
  server.service.store.write(() => {
    for (const kind of ["payment_due", "renewal_due"] as const) gym.records.put(reminders, { id: randomUUID(), kind, ...waits });
  });
  // Asks for two only, which relies on these reminders standing first in the list.
  const statuses = async () => (await owner.api.whatsappReminders.listReminders({ limit: 2 })).reminders.map(({ kind, status }) => `${kind} ${status}`);
  expect(await statuses()).toEqual(["renewal_due queued", "payment_due queued"]);
  const { updateSettings } = owner.api.whatsappReminders;
  await updateSettings({ enabled: false, renewalDaysBefore: 3, paymentReminders: true });
  // The enabled setting governs the renewal reminder alone, as the payment reminder has a switch
  // of its own.
  expect(await statuses()).toEqual(["renewal_due skipped", "payment_due queued"]);
  await updateSettings({ enabled: true, renewalDaysBefore: 3, paymentReminders: true });
  // Voiding takes the debt away just as a payment would, so the payment reminder has nothing left
  // to ask for.
  await owner.api.membershipInvoices.void({ invoiceId: invoice.id, reason: "Issued by mistake", requestKey: randomUUID() });
  const createdAt = "2031-03-04T07:00:00.000Z";
  // One of the past that nobody had noted renews nothing.
  gym.period(memberId, { createdAt, startDate: "2026-01-01", lastValidDate: "2026-01-31" });
  // The renewal reminder is queued again after the settings were switched back, so being skipped
  // is not final while the cause can go away.
  expect(await statuses()).toEqual(["renewal_due queued", "payment_due skipped"]);
  // Recorded at the same moment as the period of 2026, so the dates alone make this one a renewal.
  gym.period(memberId, { createdAt, startDate: "2100-01-01", lastValidDate: "2100-12-31" });
  expect(await statuses()).toEqual(["renewal_due skipped", "payment_due skipped"]);
});

test("reminders come page by page, and the settings are changed by owner and admin", async () => {
  const { reminders: all } = await reception.api.whatsappReminders.listReminders({});
  // The sample data must hold reminders in all four states for this to pass.
  expect(new Set(all.map(({ status }) => status))).toEqual(new Set(["queued", "sent", "failed", "skipped"]));
  const first = await owner.api.whatsappReminders.listReminders({ limit: 4 });
  // The cursor may be null at the end of a list, while the call takes it as left out, hence the
  // undefined.
  const rest = await owner.api.whatsappReminders.listReminders({ cursor: first.nextCursor ?? undefined });
  // The two pages joined must equal the whole list in the same order, which shows that no reminder
  // is lost or repeated where they meet.
  expect([...first.reminders, ...rest.reminders]).toEqual(all);

  const settings = { enabled: false, renewalDaysBefore: 5, paymentReminders: false };
  await expect(reception.api.whatsappReminders.updateSettings(settings)).rejects.toMatchObject({ status: 403 });
  await owner.api.whatsappReminders.updateSettings(settings);
  // Reception may read the settings that it cannot change, and canManage tells it so.
  expect(await reception.api.whatsappReminders.getSettings()).toMatchObject({ ...settings, canManage: false });
});
