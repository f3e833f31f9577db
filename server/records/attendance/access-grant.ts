/*
 * Stores access grants and works out their status from the dates at a given instant, so no status
 * is kept that could go stale.
 */
import type { InferOutput } from "valibot";
import type { accessGrantOutput } from "@/contracts/attendance/access-grants";
import { recordKind } from "@/server/store/record-kind";

/** A free trial, or entry before the payment is settled. */
export type AccessGrant = InferOutput<typeof accessGrantOutput> & { cancelledAt: string | null };

export const accessGrants = recordKind<AccessGrant>("accessGrants", { indexes: ["memberId"], feeds: { accessApproval: "id" } });

/**
 * Cancelling outweighs the dates. The start belongs to the grant and the end doesn't: at expiresAt
 * itself it is already expired.
 */
export function accessGrantStatus({ startsAt, expiresAt, cancelledAt }: AccessGrant, instant: string): "cancelled" | "scheduled" | "active" | "expired" {
  if (cancelledAt !== null) return "cancelled";
  if (instant < startsAt) return "scheduled";
  return instant < expiresAt ? "active" : "expired";
}
