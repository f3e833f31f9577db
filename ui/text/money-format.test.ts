/*
 * Pins the texts and shares that money-format gives for rupees, other currencies, plain numbers
 * and percents. Minor units are divided by the currency's own power of ten before they are
 * written. Two tests cover short forms made without the engine: one compares `compactParts` with
 * the engine's answers, the other takes the compact notation away from currency formats.
 */
import { compactParts } from "./compact-number";
import { formatCompactMinorCurrency, formatMinorCurrency, formatNumber, formatPercent, wholePercents } from "./money-format";

test.each([
  { rule: "rupees are grouped the Indian way", minor: 123_456_789, currency: "INR", text: "₹12,34,567.89" },
  { rule: "no currency means rupees", minor: 0, currency: undefined, text: "₹0.00" },
  { rule: "an empty code means rupees", minor: 100, currency: "", text: "₹1.00" },
  { rule: "a code that is none means rupees", minor: 100, currency: "rupees", text: "₹1.00" },
  { rule: "yen have no minor digits", minor: 5, currency: "JPY", text: "JP¥5" },
  { rule: "dinars have three", minor: 1234, currency: "KWD", text: "KWD 1.234" },
  { rule: "Pakistani rupees have two, whatever the script engine says", minor: 150_000, currency: "PKR", text: "PKR 1,500.00" },
  { rule: "an unknown currency shows its code", minor: 250, currency: "XXZ", text: "XXZ 2.50" },
])("$rule", ({ minor, currency, text }) => {
  // The format puts a no-break space after a code such as KWD; the table is written with plain
  // ones.
  expect(formatMinorCurrency(minor, currency).replace(/\u00a0/g, " ")).toBe(text);
});

// 15,000,000 paise are 150,000 rupees, or 1.5 lakh, while 1500 yen stay 1500 because yen have no
// minor digits.
test.each([
  { minor: 99_900, currency: "INR", text: "₹999" },
  { minor: 150_000, currency: "INR", text: "₹1.5K" },
  { minor: 15_000_000, currency: "INR", text: "₹1.5L" },
  { minor: 10_000_000_000, currency: "INR", text: "₹10Cr" },
  { minor: -15_000_000, currency: "INR", text: "-₹1.5L" },
  { minor: 1500, currency: "JPY", text: "JP¥1.5K" },
])("$minor minor units of $currency are $text in short", ({ minor, currency, text }) => {
  expect(formatCompactMinorCurrency(minor, currency)).toBe(text);
});

test("an engine without short forms gets the same ones", () => {
  const engine = new Intl.NumberFormat("en-IN", { notation: "compact", minimumFractionDigits: 0, maximumFractionDigits: 1 });
  // Several stand on either side of a step between units: 999.9 stays below a thousand, while
  // 999.96 rounds up to 1K; 99,949 gives 99.9K and 99,950 gives 1L.
  const amounts = [0, 0.4, 999.9, 999.96, 1500, 99_949, 99_950, 9_994_999, 9_995_000, 5e9, 2e10, 999_990_000_000, 3e13, -150_000];
  const ours = amounts.map((amount) => compactParts(amount, 1)).map(({ short, suffix }) => formatNumber(short) + suffix);
  expect(ours).toEqual(amounts.map((amount) => engine.format(amount)));
});

test("an engine that shortens plain numbers alone gets short amounts too", () => {
  const Engine = Intl.NumberFormat;
  const format = (locale?: Intl.LocalesArgument, options?: Intl.NumberFormatOptions) =>
    new Engine(locale, options?.style === "currency" ? { ...options, notation: "standard" } : options);
  jest.spyOn(Intl, "NumberFormat").mockImplementation(format as typeof Intl.NumberFormat);
  // The module keeps each format it has built, so a fresh copy is needed to build them through the
  // mock.
  jest.isolateModules(() => {
    const money = require("./money-format") as typeof import("./money-format");
    expect(money.formatCompactMinorCurrency(15_000_000, "INR")).toBe("₹1.5L");
  });
  jest.restoreAllMocks();
});

test("numbers and percentages have no needless decimals", () => {
  expect([formatNumber(1234567.8912), formatPercent(12.5), formatPercent(100 / 3)]).toEqual(["12,34,567.891", "12.5%", "33.33%"]);
});

// For [1, 2] the shares 33.33 and 66.67 round down to 33 and 66; the one point missing goes to the
// larger remainder and gives 67.
test.each([
  { rule: "equal remainders go to the first", values: [1, 1, 1], percents: [34, 33, 33] },
  { rule: "the largest remainder is rounded up", values: [1, 2], percents: [33, 67] },
  { rule: "negative values count as nothing", values: [5, -3, Number.NaN], percents: [100, 0, 0] },
  { rule: "nothing to share gives zeros", values: [0, -1], percents: [0, 0] },
  { rule: "no values give none", values: [], percents: [] },
])("whole percents: $rule", ({ values, percents }) => expect(wholePercents(values)).toEqual(percents));
