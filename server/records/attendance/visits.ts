import type { InferOutput } from "valibot";
import type { visitCorrectionOutput, visitOutput } from "@/contracts/attendance/attendance-visits";
import { recordKind } from "@/server/store/record-kind";

/** A visit as it counts now, corrections applied. */
export type Visit = Omit<InferOutput<typeof visitOutput>, "durationSeconds" | "branchWarning" | "syncedAt"> & {
  syncedAt: string | null;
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
export type VisitCorrection = InferOutput<typeof visitCorrectionOutput>;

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
