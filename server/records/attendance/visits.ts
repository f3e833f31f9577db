import { recordKind } from "@/server/store/record-kind";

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

/** How every visit begins that staff record as it happens. */
export const NEW_VISIT = {
  checkedOutAt: null,
  source: "live",
  recordedOffline: false,
  syncedAt: null,
  attestedArrivalAt: null,
  confirmedAt: null,
  retrospectiveReason: null,
  confirmingStaffDisplayName: null,
  invalid: false,
  latestCorrectionId: null,
  outsideScope: null,
} as const satisfies Partial<Visit>;

export const visits = recordKind<Visit>("visits", { indexes: ["memberId", "branchId"], days: ["arrivedAt"], feeds: { visit: "id" } });

/** Corrections are only ever appended; the visit carries their effect. */
export type VisitCorrection = {
  id: string;
  visitId: string;
  kind: "invalidate" | "arrival" | "checkout_set" | "checkout_remove";
  reason: string;
  linkedVisitId: string | null;
  correctedArrivedAt: string | null;
  correctedCheckedOutAt: string | null;
  expectedRevisionId: string | null;
  correctedByAssignmentId: string;
  requestKey: string;
  createdAt: string;
};

export const visitCorrections = recordKind<VisitCorrection>("visitCorrections", { indexes: ["visitId"] });

/** What a pass scan answered, under its request key; the token is not kept. */
export type PassScan = {
  id: string;
  tokenHash: string;
  branchId: string;
  visitId: string;
  alreadyCheckedInToday: boolean;
};

export const passScans = recordKind<PassScan>("passScans");

/** The length of the stay in whole seconds; null while the member is there. */
export function durationOf({ arrivedAt, checkedOutAt }: Pick<Visit, "arrivedAt" | "checkedOutAt">): number | null {
  // A phone whose clock runs a little ahead can send an arrival that lies after the check-out.
  return checkedOutAt === null ? null : Math.max(0, Math.floor((Date.parse(checkedOutAt) - Date.parse(arrivedAt)) / 1000));
}
