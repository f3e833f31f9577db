import { recordKind } from "./record-kind";
import type { Records } from "./records";

type ReferenceCounter = { id: string; last: number };

const referenceCounters = recordKind<ReferenceCounter>("referenceCounters");

/** The next of the gym's own running numbers with this prefix: "INV-000041". */
export function nextReference(records: Records, prefix: "INV" | "PAY" | "RCP"): string {
  const last = (records.get(referenceCounters, prefix)?.last ?? 0) + 1;
  records.put(referenceCounters, { id: prefix, last });
  return `${prefix}-${String(last).padStart(6, "0")}`;
}
