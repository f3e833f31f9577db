/*
 * Checks how typed drafts become payloads and review rows, and which problem is reported when a
 * draft is incomplete. Both kinds of draft are covered: a new balance and a correction to one. The
 * cases start from a valid draft and change just what they are about.
 */
import { EMPTY_RECORD, lastVersion, prepareCorrection, prepareRecord, type RecordDraft } from "./opening-balance";

const member = { id: "rani", label: "Rani Das (0007)" };
/**
 * The amount is grouped the Indian way and the date has blanks around it, so the valid case also
 * covers the clean-up of typed text.
 */
const filled = { ...EMPTY_RECORD, branchId: "main", amount: "1,00,000.50", cutover: " 2026-03-31 ", reference: "Page 7" };
/**
 * `change` replaces parts of the draft, `facts` replaces what the form knows from elsewhere, such
 * as the member or the currency.
 */
const record = (change: Partial<RecordDraft> = {}, facts = {}) =>
  prepareRecord({ ...filled, ...change }, { member, currency: "INR", branchName: "Marine Drive", ...facts });

test("a balance names the member or the supplier that its kind is about", () => {
  expect(record()).toEqual({
    payload: {
      kind: "member_due",
      branchId: "main",
      party: { type: "member", memberId: "rani" },
      amountMinor: 10_000_050,
      currency: "INR",
      cutoverDate: "2026-03-31",
      reference: "Page 7",
    },
    rows: [
      { label: "Kind", value: "Member owes the gym" },
      { label: "Branch", value: "Marine Drive" },
      { label: "Party", value: "Rani Das (0007)" },
      { label: "Amount", value: "₹1,00,000.50" },
      { label: "Cutover", value: "31 Mar 2026" },
    ],
  });
  // The member is still among the facts here, yet the kind alone decides that the party is the
  // supplier.
  expect(record({ kind: "supplier_due", supplier: " Water Cans " })).toMatchObject({ payload: { party: { type: "supplier", name: "Water Cans" } } });
});

// The first case has two gaps, branch and amount, and expects the branch to be named: only the
// first problem is reported. "12.345" fails in rupees but passes in dinar, which has three
// decimals.
test.each<{ rule: string; change: Partial<RecordDraft>; facts?: object; problem: string | null }>([
  { rule: "no branch comes first", change: { branchId: null, amount: "" }, problem: "Choose the branch for this balance." },
  { rule: "no member", change: {}, facts: { member: null }, problem: "Search for and choose the member for this balance." },
  { rule: "no supplier", change: { kind: "supplier_advance", supplier: " " }, problem: "Enter the supplier name for this balance." },
  { rule: "three decimals", change: { amount: "12.345" }, problem: "Enter the balance amount in rupees." },
  { rule: "three decimals in dinar", change: { amount: "12.345" }, facts: { currency: "KWD" }, problem: null },
  { rule: "a date the other way round", change: { cutover: "31-03-2026" }, problem: "Enter the cutover date as YYYY-MM-DD." },
  { rule: "no reference", change: { reference: " " }, problem: "Enter the reference, up to 500 characters." },
])("recording: $rule", ({ change, facts, problem }) => {
  // A null in the table means that the draft is accepted.
  const prepared = record(change, facts);
  expect("problem" in prepared ? prepared.problem : null).toBe(problem);
});

test("a correction stands on the last one, in the currency of its balance, and a void has no amount", () => {
  // Only `version` is read, so the cast spares the other fields of a correction.
  const corrections = [{ version: 1 }, { version: 2 }] as Parameters<typeof lastVersion>[0]["corrections"];
  expect([lastVersion({ corrections: [] }), lastVersion({ corrections })]).toEqual([0, 2]);
  const draft = { action: "replace" as const, amount: "1500", reason: " Counted again " };
  // Yen has no minor unit, so "1500" stays 1500; in rupees it would be 150000.
  expect(prepareCorrection(draft, { currency: "JPY", version: 2 })).toMatchObject({
    payload: { action: "replace", amountMinor: 1500, reason: "Counted again", expectedVersion: 2 },
  });
  // The draft still holds the amount "1500", but neither the payload nor the rows may carry it.
  // Version 0 means that no correction came before.
  expect(prepareCorrection({ ...draft, action: "void" }, { currency: "INR", version: 0 })).toEqual({
    payload: { action: "void", reason: "Counted again", expectedVersion: 0 },
    rows: [
      { label: "Action", value: "Void" },
      { label: "Base version", value: "0" },
      { label: "Reason", value: "Counted again" },
    ],
  });
  // Zero does not count as an amount for a replacement.
  expect(prepareCorrection({ ...draft, amount: "0" }, { currency: "INR", version: 0 })).toEqual({ problem: "Enter the corrected amount in rupees." });
});
