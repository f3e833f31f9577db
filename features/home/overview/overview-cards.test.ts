/*
 * Checks which cards the overview shows, in which order and with which words, and what each role
 * opens. The tests build a summary and money inputs by hand, run them through overviewKpiCards and
 * compare plain rows of text. Money passes through the real financeMoneyGate, so the cases cover
 * the gate and the cards together. The first three cards are checked once in full, and the money
 * cases look only at what follows them.
 */
import { financeMoneyGate } from "./money-access";
import { type MoneyInputs, overviewCapabilities, overviewKpiCards } from "./overview-cards";

/**
 * The numbers are picked for their edges: 1200 needs a thousands separator, 1 takes a singular
 * noun, and 0 expiring members must leave that card without a link.
 */
const summary = {
  businessDate: "2031-03-15",
  timezone: "Asia/Kolkata",
  members: { active: 1200, archived: 1 },
  periods: { activeWithCurrentPeriod: 900, activeWithoutCurrentPeriod: 300, expiringSoon: 0 },
  visitsToday: { total: 7, distinctMembers: 1, covered: 7, noCurrentPeriod: 0, byBranch: [] },
};

const report = (payments: boolean, ...amounts: [metric: "collected" | "pending_reports", currency: "INR" | "USD", amountMinor: number][]) => ({
  access: { invoices: true, payments, cash: true },
  rows: amounts.map(([metric, currency, amountMinor]) => ({ metric, method: "cash" as const, currency, amountMinor, count: 1 })),
});

const owed = {
  outstandingByCurrency: [{ currency: "INR" as const, issuedAmountMinor: 9000, confirmedAmountMinor: 0, outstandingAmountMinor: 9000, invoiceCount: 2 }],
};
const owner = financeMoneyGate("owner", { grants: [], pending: false, failed: false });
/**
 * All three answers start as null, so a case names only the reads that it is about.
 */
const money = (read: Partial<MoneyInputs>): MoneyInputs => ({ ...owner, invoices: null, queue: null, collections: null, ...read });
/**
 * Cuts off the three cards that stand before money, by position: a new card among them means
 * changing the 3.
 */
const moneyRows = (inputs: MoneyInputs) =>
  overviewKpiCards(summary, inputs)
    .slice(3)
    .map(({ label, value, detail }) => [label, value, detail]);

test("the gym's figures lead to the lists that they count, a zero of expiring members nowhere", () => {
  expect(overviewKpiCards(summary, money({})).map(({ label, value, detail, link }) => [label, value, detail, link?.label])).toEqual([
    ["Members on roll", "1,200", "1 archived member", "Open registry"],
    ["Checked in today", "7", "1 distinct member", "Open visit log"],
    ["Expiring in 7 days", "0", "Ends within 7 days.", undefined],
  ]);
});

// In the first case the dollars add up across rows, 500 + 100 = 600 minor units or $6.00, while
// the 999 of pending reports stays out of what was collected. The closed gate is spread last, so
// it replaces the owner's open one but keeps the answers.
test.each([
  {
    rule: "money stands in one order, each currency by itself",
    inputs: money({
      invoices: owed,
      queue: { reports: [] },
      collections: report(true, ["collected", "USD", 500], ["pending_reports", "INR", 999], ["collected", "INR", 300], ["collected", "USD", 100]),
    }),
    rows: [
      ["Payments to confirm", "0", "None waiting"],
      ["Outstanding balances", "₹90.00", "Issued amounts less payments confirmed in Tovrek, across 2 issued invoices."],
      ["Collected today", "$6.00 · ₹3.00", "Confirmed in Tovrek records."],
    ],
  },
  {
    rule: "a day without money is not the same as one that may not be read",
    inputs: money({ collections: report(true) }),
    rows: [["Collected today", "No collections yet", "Confirmed in Tovrek records."]],
  },
  { rule: "payments that may not be read have no figure", inputs: money({ collections: report(false) }), rows: [] },
  {
    rule: "a closed gate shows nothing, whatever was read",
    inputs: { ...money({ invoices: owed, collections: report(true) }), ...financeMoneyGate("admin", { grants: [], pending: true, failed: false }) },
    rows: [],
  },
])("$rule", ({ inputs, rows }) => expect(moneyRows(inputs)).toEqual(rows));

test.each([
  ["owner", [true, true, true]],
  ["admin", [true, true, true]],
  ["reception", [true, true, false]],
  ["trainer", [true, false, false]],
  ["", [false, false, false]],
])("the role %p opens its parts of the overview", (role, opens) => {
  const { viewOverview, arrivalsByHour, growth } = overviewCapabilities(role);
  expect([viewOverview, arrivalsByHour, growth]).toEqual(opens);
});
