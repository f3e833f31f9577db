/*
 * A measurement is kept in two layers: a bare record that ties it to its member, and revisions
 * that point back through measurementId and carry the recorded content, so reading a measurement
 * means looking up its revisions as well.
 */
import type { InferOutput } from "valibot";
import type { bodyMeasurementRevisionOutput } from "@/contracts/members/body-measurements";
import { recordKind } from "@/server/store/record-kind";

export type BodyMeasurement = { id: string; memberId: string; createdAt: string };

/** What a measurement was from one correction to the next; the latest revision holds. */
export type MeasurementRevision = Omit<InferOutput<typeof bodyMeasurementRevisionOutput>, "recordedByKind" | "recordedByName"> & {
  id: string;
  measurementId: string;
  recordedByAssignmentId: string;
};

export const bodyMeasurements = recordKind<BodyMeasurement>("bodyMeasurements", { indexes: ["memberId"] });
export const measurementRevisions = recordKind<MeasurementRevision>("measurementRevisions", { indexes: ["measurementId"] });
