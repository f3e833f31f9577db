import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { useAnswer } from "@/ui/loading/use-async";
import { measurementReadFailureText } from "./measurement-failure";

/**
 * Whether the staff member may see and record measurements.
 * - explained: not allowed, and the owner can change that
 * - denied: refused, so that nothing is shown at all
 */
export type MeasurementAccess = { kind: "allowed" } | { kind: "explained" } | { kind: "denied" } | { kind: "failed"; message: string };

export async function readMeasurementAccess(businessId: string): Promise<MeasurementAccess> {
  try {
    const { canRecord } = await gymApi(businessId).measurementPermissions.access();
    return { kind: canRecord ? "allowed" : "explained" };
  } catch (error) {
    return readFailure(error).kind === "forbidden" ? { kind: "denied" } : { kind: "failed", message: measurementReadFailureText(error) };
  }
}

type Question = { businessId: string; online: boolean; known: MeasurementAccess | null };

/** What is known already, else the server's answer. Null while that is awaited, and without a network, when nothing is asked. */
export function useMeasurementAccess({ businessId, online, known: given }: Question): { access: MeasurementAccess | null; askAgain: () => void } {
  const [retries, setRetries] = useState(0);
  // Given once, it holds until another answer: a record that was read without one must not close an open form.
  const [known, setKnown] = useState(given);
  if (given && given !== known && (given.kind !== "failed" || !known)) setKnown(given);
  const mustAsk = online && (!known || isUnanswered(known));
  const own = useAnswer(
    async () => (mustAsk ? readMeasurementAccess(businessId) : null),
    [businessId, mustAsk, retries],
    isUnanswered,
    retries === 0 ? known : null,
  );
  const answer = own.status === "ready" ? own.data : null;
  return { access: mustAsk ? answer : known, askAgain: () => setRetries((count) => count + 1) };
}

const isUnanswered = (access: MeasurementAccess | null): boolean => access?.kind === "failed";
