/*
 * Checks the form's normalization and the naming of failed creations as plain functions, without
 * drawing a screen or calling a server.
 */
import { EMPTY_SETUP_DRAFT, normalizeSetupInput } from "./setup-draft";
import { classifySetupFailure } from "./submit-gym-setup";

/**
 * Valid as it stands, so each case below changes one field and can expect that field's error and
 * no other. The blanks around the name show that they are trimmed.
 */
const DRAFT = { ...EMPTY_SETUP_DRAFT, fullName: " Meera ", businessName: "Lakeside", city: "Mysuru" };
const TOO_LONG = "That is too long. Shorten it and try again.";

test("optional texts that are empty are left out, and a currency may be typed small", () => {
  const { value } = normalizeSetupInput({ ...DRAFT, mobileNumber: " ", branchName: "", timezone: " ", currency: " usd " });
  expect(value).toEqual({ fullName: "Meera", businessName: "Lakeside", city: "Mysuru", timezone: "Asia/Kolkata", currency: "USD" });
});

// An undefined error means that the form must report none at all, as for a number typed with a
// plus sign and spaces.
test.each([
  ["fullName", "a".repeat(121), TOO_LONG],
  ["businessName", "  ", "Enter your business name."],
  ["city", "a".repeat(81), TOO_LONG],
  ["mobileNumber", "12ab56", "Enter a valid mobile number."],
  ["mobileNumber", "1".repeat(21), TOO_LONG],
  ["mobileNumber", "+91 98765 43210", undefined],
  ["branchName", "a".repeat(121), TOO_LONG],
  ["timezone", "Mars/Base", "Choose a supported timezone."],
  ["currency", "XAU", "Choose a supported currency."],
])("%s %j: %s", (field, text, error) => expect(normalizeSetupInput({ ...DRAFT, [field]: text }).errors).toEqual(error ? { [field]: error } : {}));

test("what is said of a creation that failed", () => {
  // The last one carries no status, as when fetch gets no answer, and must be told apart from a
  // server's refusal.
  const failures = [{ status: 409 }, { status: 403 }, { status: 429 }, { status: 500 }, new TypeError("Failed to fetch")];
  expect(failures.map((failure) => classifySetupFailure(failure).kind)).toEqual(["already", "refused", "rate-limited", "server", "network"]);
});
