import { errorStatus } from "@/api/error-status";

/** The last resort for a refused write whose reason no table names. */
export function teamWriteFailureCopy(error: unknown): string {
  const status = errorStatus(error);
  if (status === 401) return "Your staff session ended. Sign in again to continue.";
  if (status === 403) return "You don't have access to change this.";
  if (status === null) return "Needs internet. Connect to the internet and try again.";
  if (status === 404) return "That record no longer exists. Refresh and retry.";
  if (status === 409) return "Someone else changed this first. Reload and check the latest values.";
  if (status >= 500) return "The server could not confirm this. May have been saved — check before retrying; retry sends the same request.";
  return "The change was refused. Check the details and try again.";
}
