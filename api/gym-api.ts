import type { SaveBatch } from "./saves";
import { type ApiClient, staffApi } from "./staff-api";

/**
 * The client of one gym's procedures. Inside a load, a build without a server counts as one that cannot be reached. What is saved
 * with the client of a batch is told with the batch.
 */
export function gymApi(businessId: string, batch?: SaveBatch): ApiClient {
  return requireApi().forBusiness(businessId, batch);
}

/** The client of the account's own procedures, without a gym. */
export function accountApi(): ApiClient {
  return requireApi().base;
}

function requireApi() {
  if (!staffApi) throw new Error("Live staff API is unavailable in this build.");
  return staffApi;
}
