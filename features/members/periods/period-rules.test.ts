/*
 * Pins how the form's entries become a request or a set of errors, and what staff are told after a
 * failed recording.
 */
import { periodIssueFailureCopy, periodIssueRequest } from "./period-rules";

const START = "Enter the start as YYYY-MM-DD.";
const LONE_REASON = "Clear the reason, or enter the start date it explains.";
/**
 * The limit is tested with 201 letters, one too many, and with two spaces, which count as no
 * reason at all.
 */
const REASON = "Enter a reason of 1 to 200 characters.";

// 2024 is a leap year, so 29 February passes there and fails in 2023, though both are well formed.
// "2024-2-1" fails for its missing zeros, and its reason is then treated as if no start were
// given. Spaces around an entry are cut off before it is sent.
test.each([
  { rule: "a blank start is left to the server", entries: {}, result: { memberId: "m", planKind: "quarterly" } },
  { rule: "a start goes with its reason", entries: { startDate: " 2024-02-29 ", reason: " Holiday " }, result: { startDate: "2024-02-29", reason: "Holiday" } },
  { rule: "no such day", entries: { startDate: "2023-02-29" }, result: { startDate: START } },
  { rule: "too early a year", entries: { startDate: "1899-12-31" }, result: { startDate: START } },
  { rule: "a wrong start explains nothing", entries: { startDate: "2024-2-1", reason: "Holiday" }, result: { startDate: START, reason: LONE_REASON } },
  { rule: "a reason alone", entries: { reason: "Holiday" }, result: { reason: LONE_REASON } },
  { rule: "a start without a reason", entries: { startDate: "2024-02-01", reason: "  " }, result: { reason: REASON } },
  { rule: "too long a reason", entries: { startDate: "2024-02-01", reason: "x".repeat(201) }, result: { reason: REASON } },
])("$rule", ({ entries, result }) => {
  // The entries of a case come last, so they replace the blank ones and a case names only what it
  // is about.
  const checked = periodIssueRequest("m", { planKind: "quarterly", startDate: "", reason: "", ...entries });
  // Compares just the fields that the case names; others in the request or the errors do not
  // matter.
  expect(checked.kind === "ready" ? checked.request : checked.errors).toMatchObject(result);
});

// The failures differ in shape: a thrown network error, a bare status, a code with a status, and a
// text within `data`.
test.each([
  { failure: new TypeError("Failed to fetch"), copy: /could not be reached/ },
  { failure: { status: 503 }, copy: /could not be recorded/ },
  { failure: { code: "CONFLICT", status: 409 }, copy: /overlaps an existing period/ },
  { failure: { code: "BAD_REQUEST", data: { error: "the member is archived" } }, copy: /^Archived members/ },
])("after $failure", ({ failure, copy }) => expect(periodIssueFailureCopy(failure)).toMatch(copy));
