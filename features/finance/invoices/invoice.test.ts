/*
 * Checks the plain invoice rules: which periods may still be billed, and what prepareIssue and
 * prepareVoid make of typed text. Both answer with either a problem sentence or a payload with
 * rows to show, so the expectations compare plain objects and need no API.
 */
import { type Invoice, type MemberPeriod, prepareIssue, prepareVoid, uninvoicedPeriods } from "./invoice";

/**
 * The cast lets a fixture carry just the five fields that these rules read.
 */
const period = (id: string, status: MemberPeriod["status"]) =>
  ({ id, status, planKind: "monthly", startDate: "2031-03-05", lastValidDate: "2031-04-04" }) as MemberPeriod;
const draft = { endedReason: " Paid late ", memberLabel: "Rani Das (0007)" };

test("a period that was ever invoiced is not offered again", () => {
  // The first entry has no status and the second is voided; both block their period, because only
  // membershipPeriodId is compared.
  const register = [{ membershipPeriodId: "billed" }, { membershipPeriodId: "voided", status: "voided" }] as Invoice[];
  expect(uninvoicedPeriods([period("billed", "current"), period("voided", "ended"), period("free", "scheduled")], register)).toEqual([
    period("free", "scheduled"),
  ]);
});

test("only an ended period is billed with a reason, also when one was typed before", () => {
  expect(prepareIssue({ ...draft, period: period("past", "ended") })).toEqual({
    payload: { membershipPeriodId: "past", endedPeriodExceptionReason: "Paid late" },
    rows: [
      { label: "Member", value: "Rani Das (0007)" },
      { label: "Period", value: "monthly · 5 Mar 2031 – 4 Apr 2031" },
      { label: "Status", value: "ended" },
      { label: "Ended-period reason", value: "Paid late" },
    ],
  });
  // The draft still holds " Paid late ". toMatchObject also compares the length of arrays, so
  // three rows prove that no reason row was added.
  expect(prepareIssue({ ...draft, period: period("now", "current") })).toMatchObject({
    payload: { membershipPeriodId: "now" },
    rows: [{}, {}, { value: "current" }],
  });
  // A lone space trims to an empty reason, which counts as missing.
  expect(prepareIssue({ ...draft, endedReason: " ", period: period("past", "ended") })).toEqual({
    problem: "An ended period needs the exception reason before issuing.",
  });
  expect(prepareIssue({ ...draft, period: undefined })).toEqual({ problem: "Pick the member period to issue this invoice for." });
});

test("an invoice is voided for a reason", () => {
  const invoice = { invoiceReference: "INV-1", action: "Void" };
  expect(prepareVoid("  ", invoice)).toEqual({ problem: "Enter the void reason, up to 1000 characters." });
  expect(prepareVoid(" Wrong plan ", invoice)).toMatchObject({ payload: { reason: "Wrong plan" }, rows: [{ value: "INV-1" }, { value: "Void" }, {}] });
});
