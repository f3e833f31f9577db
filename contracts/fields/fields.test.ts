/*
 * Runs sample values through the field schemas and checks both sides of each rule. The first table
 * holds accepted values and compares the parsed result, which shows what a schema trims,
 * lower-cases or strips. The second holds refused values and expects exactly one issue from each,
 * with its message compared where the row names one.
 */
import * as v from "valibot";
import {
  codeSchema,
  coercedIntegerFrom,
  dateTimeWithOffset,
  emailSchema,
  fullNameSchema,
  instant,
  instantWithDigits,
  isoDateSchema,
  mobileNumberSchema,
  phoneSchema,
  uuidText,
} from "./fields";

/**
 * The default stands in for undefined only; null goes on to the number check and is refused, as a
 * row below expects.
 */
const pageSize = v.optional(coercedIntegerFrom(1, 100), 25);
const address = (length: number) => `${"a".repeat(length - 5)}@b.cd`;

// The schemas differ in output type, hence the cast to GenericSchema. The parsed value is
// compared, not the sent one: the phone row loses its blank, brackets and hyphen and ends as
// "+919876543210".
test.each([
  { rule: "an address loses its blanks and capitals", field: emailSchema, sent: " Asha@Example.COM ", read: "asha@example.com" },
  { rule: "an address is measured without its blanks", field: emailSchema, sent: ` ${address(254)} `, read: address(254) },
  { rule: "a mobile number keeps how it was written", field: mobileNumberSchema, sent: " +91 98765-43210 ", read: "+91 98765-43210" },
  { rule: "a phone number loses how it was written", field: phoneSchema, sent: "+91 (98765) 432-10", read: "+919876543210" },
  { rule: "a code may have blanks around it", field: codeSchema, sent: " 012345 ", read: "012345" },
  { rule: "a name keeps the joiners that its script needs", field: fullNameSchema, sent: " ന്\u200dറ ", read: "ന്\u200dറ" },
  { rule: "an id may have any version", field: uuidText, sent: "11111111-1111-1111-1111-111111111111", read: "11111111-1111-1111-1111-111111111111" },
  { rule: "2000 was a leap year", field: isoDateSchema, sent: "2000-02-29", read: "2000-02-29" },
  { rule: "a time may have an offset", field: dateTimeWithOffset, sent: "2026-03-01T10:00:00+05:30", read: "2026-03-01T10:00:00+05:30" },
  { rule: "a page size that is left out has its default", field: pageSize, sent: undefined, read: 25 },
])("$rule", ({ field, sent, read }) => expect(v.parse(field as v.GenericSchema, sent)).toBe(read));

// Each value breaks one rule and keeps the others, so that a single issue comes out. The overlong
// phone number is 3 + 20 + 10 = 33 characters, one above the limit of 32, though only 13 would
// remain once its blanks were gone.
test.each([
  { rule: "an address of 255 characters", field: emailSchema, sent: address(255) },
  { rule: "an address without a dot after the at sign", field: emailSchema, sent: "asha@example", message: "Enter a valid email address." },
  { rule: "a name of blanks", field: fullNameSchema, sent: "  " },
  { rule: "a name of which nothing can be seen", field: fullNameSchema, sent: "\u200b \u3164\u2800\u00ad" },
  { rule: "a mobile number of five digits", field: mobileNumberSchema, sent: "98765", message: "Enter a valid mobile number." },
  { rule: "a mobile number that begins with a bracket", field: mobileNumberSchema, sent: "(0484) 12345", message: "Enter a valid mobile number." },
  { rule: "a phone number that is too long before its blanks go", field: phoneSchema, sent: `+91${" ".repeat(20)}9876543210` },
  { rule: "a phone number without its country", field: phoneSchema, sent: "9876543210", message: "Enter a phone in E.164 form." },
  { rule: "a code in digits of another script", field: codeSchema, sent: "٠١٢٣٤٥", message: "Enter the six-digit code from your email." },
  { rule: "29 February of 1900", field: isoDateSchema, sent: "1900-02-29", message: "Enter a real calendar date." },
  { rule: "the year 0", field: isoDateSchema, sent: "0000-01-01", message: "Enter a real calendar date." },
  { rule: "a month of one digit", field: isoDateSchema, sent: "2026-2-03", message: "Enter a date as YYYY-MM-DD." },
  { rule: "an instant with an offset", field: instant, sent: "2026-03-01T10:00:00+00:00" },
  { rule: "an instant on a day that is none", field: instant, sent: "2026-02-30T10:00:00Z" },
  { rule: "an instant without its milliseconds", field: instantWithDigits(3), sent: "2026-03-01T10:00:00Z" },
  { rule: "an offset without a colon", field: dateTimeWithOffset, sent: "2026-03-01T10:00:00+0530" },
  { rule: "a page size of null", field: pageSize, sent: null },
  { rule: "half a page", field: pageSize, sent: "2.5" },
])("refused: $rule", ({ field, sent, message }) => {
  const { issues } = v.safeParse(field as v.GenericSchema, sent);
  // An accepted value has no issues and fails here too. Exactly one also guards isoDateSchema:
  // "2026-2-03" fails the pattern, and its calendar check lets texts of the wrong form pass so
  // that no second message appears.
  expect(issues).toHaveLength(1);
  if (message) expect(issues?.[0].message).toBe(message);
});
