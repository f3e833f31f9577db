/*
 * Checks how phone numbers are masked, down to those with two digits.
 */
import { maskPhone } from "./mask-phone";

test.each([
  ["+91 12345 67890", "+91 ••••• ••890"],
  ["+919000028068", "+919••••••068"],
  ["12345", "••345"],
  ["123", "••3"],
  ["12", "••"],
])("%s shows as %s", (phone, masked) => expect(maskPhone(phone)).toBe(masked));
