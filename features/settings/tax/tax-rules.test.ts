/*
 * Pins down the tax rules as plain functions, without a form or a request. The tables cover how
 * basis points are written, which percentages are accepted, and what counts as a change to the
 * settings. Accepted drafts are compared by payload and refused ones by message, so the exact
 * wording is mostly part of what is tested.
 */
import { emptyTaxRateDraft, formatBasisPoints, taxRateDraftFrom, taxSettingsDraftFrom, validateTaxRateDraft, validateTaxSettingsDraft } from "./tax-rules";

test.each([
  [1800, "18%"],
  [1850, "18.5%"],
  [1805, "18.05%"],
  [5, "0.05%"],
  [0, "0%"],
  [100_000, "1000%"],
])("%d basis points read %s", (basisPoints, text) => {
  // The same amount is checked twice, as it stands in the list and as it fills the edit field, so
  // the two can't come apart. 1805 shows that a zero inside the decimals survives.
  expect(formatBasisPoints(basisPoints)).toBe(text);
  const { ratePercent } = taxRateDraftFrom({ name: "GST", rateBasisPoints: basisPoints, effectiveFrom: "2031-04-01", enabled: true });
  expect(`${ratePercent}%`).toBe(text);
});

const DIGITS = "Use digits with at most two decimal places, for example 18 or 18.5.";
const TOO_HIGH = "The rate cannot exceed 1000%.";

// A number is an accepted rate in basis points, a string the message of a refusal. 0.29 needs the
// rounding, since 0.29 * 100 gives 28.999999999999996. 1000 is the limit itself, and 9999 fits the
// digit pattern but not the limit.
test.each([
  [" 0.29 ", 29],
  ["18.5", 1850],
  ["0", 0],
  ["1000", 100_000],
  ["", "Enter a rate percentage."],
  ["18.555", DIGITS],
  [".5", DIGITS],
  ["18,", DIGITS],
  ["-1", DIGITS],
  ["1000.01", TOO_HIGH],
  ["9999", TOO_HIGH],
])("the percentage '%s' is %s", (ratePercent, outcome) => {
  // The name has to be filled in: with an empty one the check would fail even for a good
  // percentage, and no rate would come back.
  const check = validateTaxRateDraft({ ...emptyTaxRateDraft("2031-04-01"), name: "GST", ratePercent });
  expect(check.ok ? check.payload.rateBasisPoints : check.errors.ratePercent).toBe(outcome);
});

test("a rate tells everything that is wrong with it at once", () => {
  // The name and the note are each one character too long, and 2031 is no leap year, so 29
  // February doesn't exist in it.
  const check = validateTaxRateDraft({ name: "n".repeat(61), ratePercent: "x", effectiveFrom: "2031-02-29", enabled: true, reason: "r".repeat(501) });
  expect(check).toEqual({
    ok: false,
    errors: {
      name: "Enter a name of 1 to 60 characters.",
      ratePercent: DIGITS,
      effectiveFrom: "Enter a date between 2000-01-01 and 2100-12-31.",
      reason: "Keep the note within 500 characters.",
    },
  });
});

const settings = { baseCurrency: "INR", taxRegistrationStatus: "registered", taxRegistrationNumber: "GST1", taxEnabled: true } as const;

test.each([
  { rule: "a reason alone is no change", change: { reason: "Why" }, outcome: { baseCurrency: "Change at least one setting before saving." } },
  { rule: "nor is the same number in small letters", change: { taxRegistrationNumber: " gst1 " }, outcome: { baseCurrency: expect.any(String) } },
  { rule: "an emptied number is none", change: { taxRegistrationNumber: " " }, outcome: { ...settings, taxRegistrationNumber: null } },
  { rule: "a number is sent in capitals", change: { taxRegistrationNumber: " gst123 " }, outcome: { ...settings, taxRegistrationNumber: "GST123" } },
  {
    rule: "a number has 20 characters at most",
    change: { taxRegistrationNumber: "1".repeat(21) },
    outcome: { taxRegistrationNumber: "Use up to 20 letters or digits, for example a GSTIN." },
  },
  { rule: "only known currencies", change: { baseCurrency: "XYZ" }, outcome: { baseCurrency: "Choose one of the supported currencies." } },
])("$rule", ({ change, outcome }) => {
  // Each row changes only the fields it names and compares with the same stored settings, so an
  // accepted payload must carry the untouched fields too.
  const check = validateTaxSettingsDraft({ ...taxSettingsDraftFrom(settings), ...change }, settings);
  expect(check.ok ? check.payload : check.errors).toEqual(outcome);
});
