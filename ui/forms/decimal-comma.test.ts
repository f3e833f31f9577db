/*
 * Checks withDecimalPoint against the region's own decimal sign: the comma is replaced under
 * en-DE, which writes 0,5, and kept under en-IN, which writes 0.5.
 */
import { withDecimalPoint } from "./decimal-comma";

test.each([
  { rule: "a decimal comma becomes a point", typed: "12,50", region: "en-DE", read: "12.50" },
  { rule: "a comma between thousands stays, for the form to refuse", typed: "1,000", region: "en-IN", read: "1,000" },
  { rule: "with both signs the text stays no amount", typed: "1.234,50", region: "en-DE", read: "1.234.50" },
])("$rule", ({ typed, region, read }) => expect(withDecimalPoint(typed, region)).toBe(read));
