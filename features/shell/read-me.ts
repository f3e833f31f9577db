import { staffApi } from "@/auth/staff-api";
import { type ApiOutcome, readApiOutcome } from "@/data/local/api-outcome";
import { answeredSoon } from "@/platform/silent-connection";

type Me = Awaited<ReturnType<NonNullable<typeof staffApi>["base"]["me"]>>;
export type Membership = Me["memberships"][number];

/** The signed-in account with its gyms, as the server knows it now. */
export function readMe(): Promise<ApiOutcome<Me>> {
  return readApiOutcome(askForMe);
}

/** The same for a screen that has something else to show while nothing answers. */
export function readMeSoon(): Promise<ApiOutcome<Me>> {
  return readApiOutcome(() => answeredSoon(askForMe()));
}

async function askForMe(): Promise<Me> {
  if (!staffApi) throw new Error("Live staff sign-in is unavailable in this build.");
  return staffApi.base.me();
}
