import { useMemo } from "react";
import type { EndedHere } from "@/data/local/readers";
import { CheckOutAction } from "./check-out-action";
import { liveCheckOutAttemptStore } from "./check-out-attempt-store";
import { checkOutOf } from "./keep-check-out";
import type { CheckOutProps } from "./use-check-out";

type AttendanceCheckOutProps = Pick<CheckOutProps<unknown>, "onPress" | "onCheckedOut"> & {
  accountId: string;
  businessId: string;
  memberId: string;
  memberName: string;
  visit: { id: string; branchId: string; checkedOutAt: string | null; corrected?: boolean; latestCorrectionId?: string | null } & EndedHere;
};

/** Checks a visit out at the server; without an answer the check-out waits on this phone. */
export function AttendanceCheckOut({ accountId, businessId, memberId, memberName, visit, ...told }: AttendanceCheckOutProps) {
  const attemptStore = useMemo(() => liveCheckOutAttemptStore.forVisit(accountId, businessId, visit.id), [accountId, businessId, visit.id]);
  const isWaiting = visit.isCheckOutWaiting ?? false;
  const ways = checkOutOf({ accountId, businessId, memberId, visit });
  return (
    <CheckOutAction
      // A correction may have opened the visit again: what became of an earlier press is over then.
      key={String(visit.latestCorrectionId ?? visit.corrected ?? false)}
      {...ways}
      {...told}
      scope={{ accountId, businessId }}
      visitId={visit.id}
      memberName={memberName}
      isWaiting={isWaiting}
      isOver={visit.checkedOutAt !== null && !isWaiting}
      attemptStore={attemptStore}
    />
  );
}
