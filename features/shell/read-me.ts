import { staffApi } from "@/auth/staff-api";
import { type ApiOutcome, readApiOutcome } from "@/data/local/api-outcome";
import { answeredSoon } from "@/platform/silent-connection";

type Me = Awaited<ReturnType<NonNullable<typeof staffApi>["base"]["me"]>>;
export type Membership = Me["memberships"][number];

/** The signed-in account with its gyms, as the server knows it now. */
export async function readMe(): Promise<ApiOutcome<Me>> {
  const api = staffApi;
  return api ? readApiOutcome(() => answeredSoon(api.base.me())) : { ok: false, kind: "unavailable" };
}
