import { type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import { staffApi } from "@/api/staff-api";
import { answeredSoon } from "@/platform/network/silent-connection";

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
