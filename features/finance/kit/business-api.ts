import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";

/** For loads and writes; fails where the build has no staff sign-in. */
export const requireBusinessApi: (businessId: string) => ApiClient = gymApi;
