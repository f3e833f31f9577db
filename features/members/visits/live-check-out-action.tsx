/*
 * Joins the shared check-out action to one visit on the server. The account, business and visit
 * ids select the attempt store, and the props from `checkOutOf` supply the rest of what the action
 * needs.
 */
import { useMemo } from "react";
import { liveCheckOutAttemptStore } from "@/features/attendance/check-out/attempt-store";
import { CheckOutAction } from "@/features/attendance/check-out/check-out-action";
import { checkOutOf } from "@/features/attendance/check-out/keep-check-out";

type LiveCheckOutActionProps = {
  accountId: string;
  businessId: string;
  memberId: string;
  visit: { id: string; branchId: string };
  onCheckedOut: () => void;
};

/** Checks a visit out at the server; without an answer the check-out waits on this phone. */
export function LiveCheckOutAction({ accountId, businessId, memberId, visit, onCheckedOut }: LiveCheckOutActionProps) {
  // Depends on the visit's id and not on the `visit` object, so a parent that passes a fresh
  // object on each render keeps the same store.
  const attemptStore = useMemo(() => liveCheckOutAttemptStore.forVisit(accountId, businessId, visit.id), [accountId, businessId, visit.id]);
  return (
    <CheckOutAction {...checkOutOf({ accountId, businessId, memberId, visit })} visitId={visit.id} attemptStore={attemptStore} onCheckedOut={onCheckedOut} />
  );
}
