/*
 * Checks which tone and words `decideVisitSign` picks, one row for each kind of cover. The rows
 * differ in the visit's basis, in what the entitlement says and in the branch warning, and one
 * shared body fills in what a row leaves out. The icon is not compared.
 */
import { decideVisitSign } from "./decide-visit-sign";

/**
 * Used by the last row along with an expired, refused entitlement, which would give "Access
 * expired" in the danger tone if the warning were not asked first.
 */
const warning = { code: "outside_membership_plan_scope", scope: "home" } as const;

test.each([
  { covered: "by a paid membership", basis: "covered", state: "paid", tone: "success", words: "Paid membership" },
  { covered: "by a trial", basis: "covered", state: "trial", tone: "success", words: "Free trial" },
  { covered: "by the staff's approval", basis: "no_current_period", state: "provisional", tone: "success", words: "Provisional access approved" },
  { covered: "while a payment is due", basis: "covered", state: "grace", tone: "warning", words: "Payment due" },
  {
    covered: "while money awaits its confirmation",
    basis: "covered",
    state: "grace",
    paymentStatus: "unknown",
    tone: "warning",
    words: "Payment not confirmed",
  },
  { covered: "by nothing since the grace is over", basis: "covered", state: "grace", allowed: false, tone: "danger", words: "Payment due" },
  { covered: "by nothing any more", basis: "no_current_period", state: "expired", allowed: false, tone: "danger", words: "Access expired" },
  { covered: "by nothing yet", basis: "no_current_period", state: "unknown", allowed: false, tone: "danger", words: "No current period" },
  { covered: "by what the server has not looked up", basis: "not_evaluated", state: "unavailable", allowed: false, tone: "neutral", words: "Not evaluated" },
  { covered: "as far as the visit alone can tell", basis: "covered", tone: "success", words: "Covered by a current period" },
  { covered: "in a way that the server has yet to tell", basis: "covered", state: "awaited", tone: "neutral", words: "Covered by a current period" },
  { covered: "at other branches", basis: "covered", state: "expired", allowed: false, warning, tone: "warning", words: "Outside plan coverage" },
] as const)("a visit that is covered $covered", ({ basis, tone, words, ...facts }) => {
  // The two `undefined` entries stand before the spread, so that a row's own value wins and a row
  // without the key still has one to read.
  const { state, allowed = true, paymentStatus = "due", warning: branchWarning } = { state: undefined, warning: undefined, ...facts };
  // Three forms reach the function: the bare word "awaited", undefined when a row names no state,
  // and otherwise an object. A row with only `state: "grace"` thus becomes allowed with its
  // payment due.
  const sign = decideVisitSign({ admissionBasis: basis, branchWarning }, state === "awaited" ? state : state && { state, allowed, paymentStatus });
  expect(sign).toMatchObject({ tone, words });
});
