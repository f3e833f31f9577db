/*
 * Fills the sample gym with owner requests of differing age and status, dated back from the moment
 * of seeding so that they keep their distance from the present.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { type OwnerRequest, ownerRequests } from "@/server/records/owner-requests";

const REQUESTS: readonly (Omit<OwnerRequest, "id" | "submittedAt"> & { days: number })[] = [
  { requestType: "gym_block", note: "", status: "withdrawn", days: 210 },
  { requestType: "gym_block", note: "We close for three weeks while the floor is renewed.", status: "used", days: 180 },
  { requestType: "gym_unblock", note: "The floor is ready, we open again on Monday.", status: "used", days: 160 },
  { requestType: "gym_block", note: "Perhaps again in the rainy season.", status: "expired", days: 90 },
  { requestType: "gym_unblock", note: "", status: "pending", days: 2 },
];

/** One request of each status, since only the operator of the service changes it. */
export function seedOwnerRequests({ records, now }: SampleGymSeed): void {
  // The age in days is taken out before the rest is stored, as the record holds a submission time
  // instead: 2 becomes two days before now.
  for (const { days, ...request } of REQUESTS) records.put(ownerRequests, { id: crypto.randomUUID(), submittedAt: daysAgo(now, days), ...request });
}
