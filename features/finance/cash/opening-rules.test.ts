/*
 * Pins down how the entries for a new cash session are checked: the refusals with their wording,
 * the conversion of amounts in several currencies, and the opening without a count. The cases
 * start from valid entries and change only a few of them.
 */
import { checkOpening, type OpeningEntries } from "./opening-rules";

const entries: OpeningEntries = { branchId: "main", opening: "counted", amount: "1,250.50", preset: "Safe count", source: "" };
/**
 * Only the branch main is known here, and the currency is INR unless a case names another.
 */
const check = (part: Partial<OpeningEntries>, currency = "INR") => checkOpening({ ...entries, ...part }, currency, [{ id: "main", name: "Main" }]);

// The first case lacks both branch and amount and shows that the branch is asked for first. Zero
// counts as no amount, and spaces count as no source.
test.each([
  { rule: "no branch", part: { branchId: "", amount: "" }, says: "Choose the branch for this cash session." },
  { rule: "an empty drawer cannot be counted", part: { amount: "0.00" }, says: "Enter the counted opening amount in rupees." },
  { rule: "a blank source", part: { preset: "" as const, source: "  " }, says: "Name where the counted opening was taken from." },
])("$rule: $says", ({ part, says }) => expect(check(part)).toEqual({ problem: says }));

// The currencies have two, no and three decimals, so 5.25 dinars are 5250 minor units while 5000
// yen stay 5000. The pattern leaves open which kind of space follows KWD.
test.each([
  { currency: "INR", amount: "1,250.50", amountMinor: 125_050, shown: "₹1,250.50 · Till" },
  { currency: "JPY", amount: "5000", amountMinor: 5000, shown: "JP¥5,000 · Till" },
  { currency: "KWD", amount: "5.25", amountMinor: 5250, shown: /^KWD\s5.250 · Till$/ },
])("$amount in $currency is sent and shown as the same amount", ({ currency, amount, amountMinor, shown }) => {
  const checked = check({ amount, preset: "", source: " Till " }, currency);
  expect(checked).toMatchObject({ payload: { currency, opening: { amountMinor, source: "Till" } } });
  // The second row is the opening. If the check answered with a problem, the left side would be
  // false and the comparison would fail.
  expect("rows" in checked && checked.rows[1]?.value).toEqual(typeof shown === "string" ? shown : expect.stringMatching(shown));
});

// The amount x could not be parsed, so the case also shows that it is not even looked at. The
// exact comparison keeps amount and source out of the payload.
test("an opening that nobody counted sends no amount", () => {
  expect(check({ opening: "unspecified", amount: "x" })).toEqual({
    payload: { branchId: "main", currency: "INR", opening: { kind: "unspecified" } },
    rows: [
      { label: "Branch", value: "Main" },
      { label: "Opening", value: "Unspecified · INR" },
    ],
  });
});
