import { type StaffApi, staffApi } from "./staff-api";

/** Inside a load, a build without the staff API counts as one that cannot be reached. */
export function requireStaffApi(): StaffApi {
  if (!staffApi) throw new Error("Live staff API is unavailable in this build.");
  return staffApi;
}
