import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";

/** For loads and writes; fails where the build has no staff sign-in. */
export const requireBusinessApi: (businessId: string) => ApiClient = gymApi;

/** The gym's client, or null where the build has none; a screen then shows only `BusinessApiUnavailable`. */
export function useBusinessApi(businessId: string): ApiClient | null {
  try {
    return requireBusinessApi(businessId);
  } catch {
    return null;
  }
}
