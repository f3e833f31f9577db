/*
 * Pins the limits of the staff sync pull input: the default page size, text turned into a number,
 * and the bounds of limit and cursor.
 */
import * as v from "valibot";
import { staffSyncPullInput } from "./staff-sync";

test.each([
  { rule: "an absent limit is 500", input: {}, read: { limit: 500 } },
  { rule: "a limit arrives as text in the address of the call", input: { limit: "500" }, read: { limit: 500 } },
  { rule: "a page of no rows is refused", input: { limit: 0 }, read: null },
  { rule: "1001 rows are too many", input: { limit: 1001 }, read: null },
  { rule: "an empty cursor is refused", input: { cursor: "" }, read: null },
  { rule: "a cursor of 4097 characters is too long", input: { cursor: "x".repeat(4097) }, read: null },
  { rule: "other fields are refused", input: { since: "2026-01-01" }, read: null },
])("$rule", ({ input, read }) => {
  const result = v.safeParse(staffSyncPullInput, input);
  // A refused input is turned into null, so a `read` of null means that parsing must fail.
  expect(result.success ? result.output : null).toEqual(read);
});
