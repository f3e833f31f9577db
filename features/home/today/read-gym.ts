import { type StaffApi, staffApi } from "@/auth/staff-api";
import { type ApiOutcome, readApiOutcome } from "@/data/local/api-outcome";

type GymClient = ReturnType<StaffApi["forBusiness"]>;

/** One live read of a gym; a build without the staff API counts as one that cannot be reached. */
export async function readGym<Data>(businessId: string, read: (gym: GymClient) => Promise<Data>): Promise<ApiOutcome<Data>> {
  const api = staffApi;
  return api ? readApiOutcome(() => read(api.forBusiness(businessId))) : { ok: false, kind: "unavailable" };
}
