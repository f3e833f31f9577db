/*
 * Pins down which typed amounts are accepted, what they come to in minor units by currency, and
 * that formatting gives back the digits typed.
 */
import { formatMinorCurrency } from "@/ui/text/money-format";
import { parseRupeesToMinor } from "./parse-rupees";

// Without a currency two decimals are taken, so 12.5 is 1250. The pair at 90071992547409.91 and
// .92 stands on either side of the largest safe integer.
test.each([
  ["12.5", undefined, 1250],
  ["0.29", "INR", 29],
  [" 1,00,000.50 ", "INR", 10_000_050],
  ["1,456,500", "INR", 145_650_000],
  ...["1456,50", "1456,500", "1,0000", "1,000,50", "12.5,0", "1,,000", "0,5"].map((text) => [text, "INR", null] as const),
  ["007", "INR", 700],
  ["90071992547409.91", "INR", Number.MAX_SAFE_INTEGER],
  ["90071992547409.92", "INR", null],
  ["5000", "JPY", 5000],
  ["5000.0", "JPY", null],
  ["5", "KWD", 5000],
  ["0.5", "KWD", 500],
  ["0.0005", "KWD", null],
  ["12.345", "KWD", 12_345],
  ["12.345", "INR", null],
  ["5", "PKR", 500],
  ["0.00", "INR", null],
  ...[".5", "5.", "-5", "₹5", "1 000", "1e3", "٥", "", ","].map((text) => [text, "INR", null] as const),
] as const)("%j in %s is %s minor units", (text, currency, minor) => expect(parseRupeesToMinor(text, currency)).toBe(minor));

test("an amount is shown as it was typed, in every kind of currency", () => {
  for (const [currency, typed] of [
    ["INR", "1250.50"],
    ["JPY", "1250"],
    ["KWD", "1250.505"],
  ] as const) {
    const shown = formatMinorCurrency(parseRupeesToMinor(typed, currency)!, currency);
    // Symbol and grouping commas are stripped before comparing, so ₹1,250.50 becomes 1250.50; the
    // decimals must survive as typed.
    expect(shown.replace(/[^\d.]/g, "")).toBe(typed);
  }
});
