import { recordKind } from "@/server/store/record-kind";

/** A free trial, or entry before the payment is settled. */
export type AccessGrant = {
  id: string;
  memberId: string;
  kind: "trial" | "provisional";
  commandKind: "initial" | "extend" | "repeat";
  /** Null opens every branch. */
  branchId: string | null;
  startsAt: string;
  expiresAt: string;
  requestedStartsAt: string | null;
  approvedByAssignmentId: string;
  approvedByDisplayName: string | null;
  approvedAt: string;
  reason: string;
  requestKey: string;
  previousGrantId: string | null;
  cancelledAt: string | null;
};

export const accessGrants = recordKind<AccessGrant>("accessGrants", { indexes: ["memberId"], feeds: { accessApproval: "id" } });

export function accessGrantStatus({ startsAt, expiresAt, cancelledAt }: AccessGrant, instant: string): "cancelled" | "scheduled" | "active" | "expired" {
  if (cancelledAt !== null) return "cancelled";
  if (instant < startsAt) return "scheduled";
  return instant < expiresAt ? "active" : "expired";
}
