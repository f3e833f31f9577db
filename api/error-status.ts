/** The HTTP-like status of a failed call; null (or 0) means that no answer came. */
export function errorStatus(error: unknown): number | null {
  if (typeof error !== "object" || error === null) return null;
  const { status, statusCode, code } = error as Partial<Record<"status" | "statusCode" | "code", unknown>>;
  if (Number.isInteger(status)) return status as number;
  if (Number.isInteger(statusCode)) return statusCode as number;
  if (code === "UNAUTHORIZED") return 401;
  return code === "FORBIDDEN" ? 403 : null;
}

export function isSessionExpiredError(error: unknown): boolean {
  return errorStatus(error) === 401;
}

export function isAccessRemovedError(error: unknown): boolean {
  return errorStatus(error) === 403;
}
