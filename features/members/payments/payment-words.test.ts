/*
 * Pins the wording of the payment summary, headings and references, and which reports lead to
 * their approval.
 */
import type { MemberPayment } from "@/features/members/member-money";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { monthHeading, paymentReferences, paymentSummary } from "./payment-words";
import { pendingPaymentRoute } from "./pending-payment-route";

/**
 * Amounts are in minor units: 150_000 is ₹1,500, and with 50_000 more the third case below comes
 * to ₹2,000.
 */
const entry = (status: MemberPayment["status"], amountMinor = 150_000) => ({ status, amountMinor });

// Resolved and voided entries count neither as confirmed nor as awaiting.
test.each([
  [[entry("pending"), entry("pending")], "No confirmed payment yet · 2 awaiting"],
  [[entry("confirmed")], "₹1,500 confirmed in 1 payment"],
  [[entry("confirmed"), entry("pending"), entry("confirmed", 50_000)], "₹2,000 confirmed in 2 payments · 1 awaiting"],
  [[entry("resolved"), entry("voided"), entry("confirmed")], "₹1,500 confirmed in 1 payment"],
])("the summary of %j", (payments, summary) => expect(paymentSummary(payments, "INR")).toBe(summary));

test("an entry stands under the month of its day in the gym", () => {
  // Kolkata is five and a half hours ahead of UTC, so 20:00 on 31 January is already 01:30 on 1
  // February there.
  setGymTimeZone("Asia/Kolkata");
  expect(monthHeading("2025-01-31T20:00:00Z")).toBe("February 2025");
  expect(monthHeading("never")).toBeNull();
  expect(paymentReferences({ acknowledgementReference: "A-1", externalReference: null, receiptReference: "R-9" })).toBe("ACK A-1 · Ref R-9");
});

// A route needs both a waiting status and a report id: the second case lacks the id, the third the
// status.
test.each([
  { status: "reported", reportId: "r", isOpen: true },
  { status: "pending", reportId: "", isOpen: false },
  { status: "confirmed", reportId: "r", isOpen: false },
])("a payment that is $status with the report id '$reportId' leads to its approval: $isOpen", ({ isOpen, ...report }) =>
  expect(pendingPaymentRoute({ businessId: "gym", ...report }) !== null).toBe(isOpen),
);
