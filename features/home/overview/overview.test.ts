/*
 * Follows money from the grants to the screen: which access a role and its grants give, what the
 * money cards say, and where each follow-up leads. The cases feed small hand-made grants, balances
 * and reports to the real functions, and only the router's push is a mock. Amounts are in minor
 * units, so 2500 is expected as $25.00.
 */
import { overviewAttentionItems } from "./attention-items";
import { type FinanceGrant, financeMoneyGate } from "./money-access";
import { outstandingMoneyCard, paymentReportsMoneyCard } from "./money-cards";
import { openOverviewLink } from "./overview-link";

/**
 * Grants that have arrived without trouble; cases spread this and switch on `pending` or `failed`.
 */
const loaded = (...grants: FinanceGrant[]) => ({ grants, pending: false, failed: false });
/**
 * A branchId of null is a grant for the whole gym and comes out as the scope "all".
 */
const invoicesAt = (branchId: string | null): FinanceGrant => ({ capability: "membership_invoices.read", branchId });
const confirmAt = (branchId: string | null): FinanceGrant => ({ capability: "finance.payment.confirm", branchId });

// `opens` lists the access to balances, the access to reports, then the scope of each. Access and
// scope are separate answers: with a failed read the grant for invoices still gives the scope
// "all", yet access stays false, so a scope alone must not be taken as permission. Of the grants
// for b, a and b again, "branches:a,b" is left.
test.each([
  { rule: "the owner sees all money without a grant", role: "owner", known: { ...loaded(), failed: true }, opens: [true, true, "all", "all"] },
  { rule: "an Owner with a capital is not the owner", role: "Owner", known: loaded(), opens: [false, false, "none", "none"] },
  { rule: "nothing opens while grants load", role: "admin", known: { ...loaded(), pending: true }, opens: [false, false, "none", "none"] },
  { rule: "nothing opens when they cannot be read", role: "admin", known: { ...loaded(invoicesAt(null)), failed: true }, opens: [false, false, "all", "none"] },
  {
    rule: "branches are named once and in order, and one grant for the gym covers them all",
    role: "admin",
    known: loaded(invoicesAt("b"), invoicesAt("a"), invoicesAt("b"), confirmAt("a"), confirmAt(null)),
    opens: [true, true, "branches:a,b", "all"],
  },
  {
    rule: "a right to cash sessions opens no money here",
    role: "reception",
    known: loaded({ capability: "finance.cash_session.manage", branchId: null }),
    opens: [false, false, "none", "none"],
  },
])("$rule", ({ role, known, opens }) => {
  const { access, scopes, showMoney } = financeMoneyGate(role, known);
  expect([access.outstanding, access.paymentReports, scopes.outstanding, scopes.paymentReports]).toEqual(opens);
  // One open kind of money is enough for showMoney, even when the other is closed.
  expect(showMoney).toBe(opens[0] || opens[1]);
});

/**
 * Issued and confirmed amounts stay 0 because the cases look at the outstanding amount. The count
 * of invoices matters: 0 tells "none issued" from "nothing owed".
 */
const balance = (currency: "INR" | "USD", outstandingAmountMinor: number, invoiceCount = 1) => ({
  currency,
  issuedAmountMinor: 0,
  confirmedAmountMinor: 0,
  outstandingAmountMinor,
  invoiceCount,
});

// toMatchObject compares value and empty only, so the label and the detail may change without
// failing these cases.
test.each([
  { rule: "amounts of zero stand beside others", balances: [balance("INR", 0), balance("USD", 2500)], value: "₹0.00 · $25.00", empty: false },
  { rule: "nothing owed is an amount, too", balances: [balance("INR", 0)], value: "₹0.00", empty: true },
  { rule: "no invoice is not the same as nothing owed", balances: [balance("INR", 0, 0)], value: "No invoices issued yet", empty: true },
])("$rule", ({ balances, value, empty }) => expect(outstandingMoneyCard({ outstandingByCurrency: balances }, "all")).toMatchObject({ value, empty }));

test("reports are added up by currency, and a card for some branches says so", () => {
  const reports = [
    { currency: "INR", remainingAmountMinor: 300 },
    { currency: "USD", remainingAmountMinor: 100 },
    { currency: "INR", remainingAmountMinor: 200 },
  ] as const;
  // The rupees stand apart in the list but become one amount, 300 + 200 = 500 or ₹5.00, and the
  // dollars keep their own. The scope of one branch is what lengthens the label.
  const card = paymentReportsMoneyCard({ reports }, "branches:a");
  expect(card.detail).toMatch(/^₹5\.00 · \$1\.00 remaining across pending or partly confirmed reports\. These are reports/);
  expect(card.label).toBe("Payments to confirm for the branches you can view; other branches are excluded");
});

// The order is fixed: payments to confirm, memberships that end soon, members without a period,
// and balances last.
test("follow-ups come in their order, each leading to the screen that settles it", () => {
  const facts = {
    summary: { periods: { expiringSoon: 1, activeWithoutCurrentPeriod: 1200 } },
    invoices: { outstandingByCurrency: [balance("INR", 150_050)] },
    queue: { reports: [{ currency: "INR", remainingAmountMinor: 300 }] as const },
  };
  const push = jest.fn();
  const items = overviewAttentionItems({ ...facts, ...financeMoneyGate("owner", loaded()) });
  // Each link pushes exactly once, so the call at an index belongs to the item at the same index.
  // An item that pushed twice or not at all would shift the pairs below.
  for (const { link } of items) openOverviewLink(link, "gym", { push });
  expect(items.map(({ count, sentence }, index) => [count, sentence, push.mock.calls[index][0]])).toEqual([
    [
      "1",
      "₹3.00 remaining across pending or partly confirmed reports.",
      { pathname: "/staff/live/finance", params: { businessId: "gym", section: "payments" } },
    ],
    ["1", "1 membership ends within the next 7 days.", { pathname: "/staff/live/members", params: { businessId: "gym", segment: "expiring" } }],
    ["1,200", "1,200 members on roll have no current period", { pathname: "/staff/live/members", params: { businessId: "gym", segment: "none" } }],
    ["₹1,500.50", "Issued amounts less payments confirmed in Tovrek.", { pathname: "/staff/live/finance", params: { businessId: "gym" } }],
  ]);
  // The facts still hold invoices and a queue, but reception without grants has a closed gate, so
  // only the two follow-ups about members remain.
  const withoutMoney = overviewAttentionItems({ ...facts, ...financeMoneyGate("reception", loaded()) });
  expect(withoutMoney.map(({ id }) => id)).toEqual(["attention-expiring", "attention-no-period"]);
});
