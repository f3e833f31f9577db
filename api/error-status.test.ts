/*
 * Pins the order in which `errorStatus` looks: a whole-number status, then `statusCode`, then the
 * two codes it knows, so 401.5 beside 404 gives 404.
 */
import { errorStatus } from "./error-status";

test.each([
  { error: { status: 503 }, status: 503 },
  { error: { status: 401.5, statusCode: 404 }, status: 404 },
  { error: { status: "401", code: "FORBIDDEN" }, status: 403 },
  { error: { code: "UNAUTHORIZED" }, status: 401 },
  { error: { code: "NOT_FOUND" }, status: null },
  { error: "401", status: null },
  { error: null, status: null },
])("the status of $error is $status", ({ error, status }) => expect(errorStatus(error)).toBe(status));
