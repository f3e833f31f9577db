import { recordKind } from "./record-kind";

/** A visit as it counts now, corrections applied. */
export type Visit = {
  id: string;
  memberId: string;
  branchId: string;
  requestKey: string;
  arrivedAt: string;
  admissionBasis: "not_evaluated" | "covered" | "no_current_period";
  recordedByAssignmentId: string | null;
  createdAt: string;
  checkedOutAt: string | null;
  source: "live" | "retrospective";
  recordedOffline: boolean;
  syncedAt: string | null;
  attestedArrivalAt: string | null;
  confirmedAt: string | null;
  retrospectiveReason: string | null;
  confirmingStaffDisplayName: string | null;
  invalid: boolean;
  latestCorrectionId: string | null;
  /** The coverage of the member's plan, when it leaves the branch out. */
  outsideScope: "home" | "selected" | null;
};

export const visits = recordKind<Visit>("visits", { indexes: ["memberId", "branchId"], feeds: { visit: "id" } });
