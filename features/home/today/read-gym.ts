import { type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import { type StaffApi, staffApi } from "@/api/staff-api";

type GymClient = ReturnType<StaffApi["forBusiness"]>;

/** One live read of a gym; a build without the staff API counts as one that cannot be reached. */
export async function readGym<Data>(businessId: string, read: (gym: GymClient) => Promise<Data>): Promise<ApiOutcome<Data>> {
  const api = staffApi;
  return api ? readApiOutcome(() => read(api.forBusiness(businessId))) : { ok: false, kind: "unavailable" };
}
