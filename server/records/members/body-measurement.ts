import type { BusinessDate } from "@/server/store/business-dates";
import { recordKind } from "@/server/store/record-kind";

export type BodyMeasurement = { id: string; memberId: string; createdAt: string };

/** What a measurement was from one correction to the next; the latest revision holds. */
export type MeasurementRevision = {
  id: string;
  measurementId: string;
  revisionNo: number;
  measuredOn: BusinessDate;
  weightKg: number;
  waistCm: number | null;
  chestCm: number | null;
  armCm: number | null;
  bodyFatPct: number | null;
  note: string | null;
  recordedByAssignmentId: string;
  recordedAt: string;
};

export const bodyMeasurements = recordKind<BodyMeasurement>("bodyMeasurements", { indexes: ["memberId"] });
export const measurementRevisions = recordKind<MeasurementRevision>("measurementRevisions", { indexes: ["measurementId"] });
