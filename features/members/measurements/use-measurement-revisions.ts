/*
 * Reads the revisions of one measurement for the history sheet. The reader catches its own failure
 * and returns it as a sentence, so a finished load is data either way and callers tell the two
 * apart by `ok`.
 */
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { useAsync } from "@/ui/loading/use-async";
import { measurementReadFailureText } from "./measurement-failure";

type Revisions = Awaited<ReturnType<ApiClient["bodyMeasurements"]["revisions"]>>["revisions"];
export type MeasurementRevision = Revisions[number];

type RevisionLoad = { ok: true; revisions: Revisions } | { ok: false; message: string };

/** Null while they are awaited. */
export function useMeasurementRevisions({ businessId, ...input }: { businessId: string; memberId: string; measurementId: string }): RevisionLoad | null {
  // The ids are listed one by one because `input` is a new object on each render and would count
  // as a change every time.
  const load = useAsync(() => readRevisions(businessId, input), [businessId, input.memberId, input.measurementId]);
  return load.status === "ready" ? load.data : null;
}

async function readRevisions(businessId: string, input: { memberId: string; measurementId: string }): Promise<RevisionLoad> {
  try {
    return { ok: true, revisions: (await gymApi(businessId).bodyMeasurements.revisions(input)).revisions };
  } catch (error) {
    return { ok: false, message: measurementReadFailureText(error) };
  }
}
