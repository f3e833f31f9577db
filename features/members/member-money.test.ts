/*
 * Checks how amounts are written, how payments and invoices are ordered, and how totals and
 * invoice states are derived. Amounts go in as minor units, and the currency decides how many of
 * them make a whole one.
 */
import { confirmedTotal, formatMoney, memberInvoicePaymentState, memberPaymentMethodLabel, sortMemberInvoices, sortMemberPayments } from "./member-money";

// The same division does not fit all: 25,000 is 25 in KWD (by 1,000), 8,000 stays 8,000 in JPY,
// and 100,000 is 1,000 in HUF (by 100). Halves go up, so 2.5 reads 3. The commas expect a locale
// that groups this way.
test.each([
  { minor: 150_000, currency: "INR", text: "₹1,500" },
  { minor: 49, currency: "INR", text: "₹0" },
  { minor: 50, currency: "INR", text: "₹1" },
  { minor: 250, currency: "USD", text: "3" },
  { minor: 25_000, currency: "KWD", text: "25" },
  { minor: 8_000, currency: "JPY", text: "8,000" },
  { minor: 100_000, currency: "HUF", text: "1,000" },
])("$minor minor units of $currency read $text", ({ minor, currency, text }) => expect(formatMoney(minor, currency)).toBe(text));

test("payments of one instant stand by falling id, invoices by rising id, both after what is newer", () => {
  const early = "2031-01-01T10:00:00.000Z";
  const late = "2031-01-02T10:00:00.000Z";
  // Report "z" is ordered by its payment id "b", the others by their report id for want of one.
  const payments = [
    { reportId: "a", paymentId: null, occurredAt: early },
    { reportId: "z", paymentId: "b", occurredAt: early },
    { reportId: "c", paymentId: null, occurredAt: late },
  ];
  expect(sortMemberPayments(payments).map(({ reportId }) => reportId)).toEqual(["c", "z", "a"]);
  const invoices = [
    { id: "b", issuedAt: early },
    { id: "a", issuedAt: early },
    { id: "c", issuedAt: late },
  ];
  expect(sortMemberInvoices(invoices).map(({ id }) => id)).toEqual(["c", "a", "b"]);
});

test("only confirmed money counts, and a voided invoice is voided whatever it owes", () => {
  // Each row is a different power of ten, so the sum shows which rows went in: 10 + 10,000 for the
  // two confirmed ones.
  const rows = (["pending", "confirmed", "resolved", "voided", "confirmed"] as const).map((status, index) => ({ status, amountMinor: 10 ** index }));
  expect(confirmedTotal(rows)).toBe(10_010);
  expect(memberInvoicePaymentState({ status: "voided", outstandingAmountMinor: 5 })).toBe("voided");
  expect(memberInvoicePaymentState({ status: "active", outstandingAmountMinor: 5 })).toBe("outstanding");
  expect(memberInvoicePaymentState({ status: "active", outstandingAmountMinor: 0 })).toBe("paid");
});

test("a method without a word shows as it is", () => {
  // "toString" is found on every plain object, so a bare lookup would return a function instead of
  // the text.
  expect(["upi", "wallet", "toString"].map(memberPaymentMethodLabel)).toEqual(["UPI", "wallet", "toString"]);
});
