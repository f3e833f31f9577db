import { readFailure } from "./read-failure";

/** The HTTP-like status of a failed call; null (or 0) means that no answer came. */
export function errorStatus(error: unknown): number | null {
  const { status, code } = readFailure(error);
  if (status !== null) return status;
  if (code === "UNAUTHORIZED") return 401;
  return code === "FORBIDDEN" ? 403 : null;
}

export function isSessionExpiredError(error: unknown): boolean {
  return errorStatus(error) === 401;
}

export function isAccessRemovedError(error: unknown): boolean {
  return errorStatus(error) === 403;
}
