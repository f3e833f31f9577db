/*
 * Checks that a failed load comes back as a result with one of three kinds instead of a rejection,
 * whether the error carries a code, a status, both, or is null.
 */
import { readOutcome } from "./read-outcome";

test.each([
  { failure: "a code without a status", error: { code: "UNAUTHORIZED" }, kind: "unauthorized" },
  { failure: "a status without a code", error: { status: 401 }, kind: "unauthorized" },
  { failure: "a missing right", error: { code: "FORBIDDEN", status: 403 }, kind: "forbidden" },
  { failure: "a fault of the server", error: { code: "INTERNAL_SERVER_ERROR", status: 500 }, kind: "unavailable" },
  { failure: "no answer", error: new Error("offline"), kind: "unavailable" },
  { failure: "no record at all", error: null, kind: "unavailable" },
])("$failure is $kind", async ({ error, kind }) => {
  expect(await readOutcome(() => Promise.reject(error))).toEqual({ ok: false, kind });
});
