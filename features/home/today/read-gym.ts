/*
 * Reads through one gym's client inside an async function, so even a synchronous throw reaches
 * readApiOutcome as a rejection.
 */
import { type ApiOutcome, readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";

/** One live read of a gym. */
export function readGym<Data>(businessId: string, read: (gym: ApiClient) => Promise<Data>): Promise<ApiOutcome<Data>> {
  return readApiOutcome(async () => read(gymApi(businessId)));
}
