import { classifyApiError } from "@/api/api-outcome";
import type { ApiClient } from "@/api/staff-api";

export type BranchDayRead = { day: "today" | "prior"; branchId: string };
export type DayList = Pick<Awaited<ReturnType<ApiClient["attendanceVisits"]["dayList"]>>, "visits">;

export type SettledDayReads =
  | {
      status: "ok";
      today: DayList[];
      prior: DayList[];
      /** Branches with at least one day that was not answered. */
      refused: string[];
    }
  | { status: "failed"; error: unknown };

/** What answered counts, unless nothing did; an ended session fails everything. `outcomes` are in the order of the reads. */
export function settleBranchDayReads(reads: readonly BranchDayRead[], outcomes: readonly PromiseSettledResult<DayList>[]): SettledDayReads {
  const days: Record<BranchDayRead["day"], DayList[]> = { today: [], prior: [] };
  const refused = new Set<string>();
  const errors: unknown[] = [];
  for (const [index, { day, branchId }] of reads.entries()) {
    const outcome = outcomes[index]!;
    if (outcome.status === "fulfilled") {
      days[day].push(outcome.value);
    } else {
      refused.add(branchId);
      errors.push(outcome.reason);
    }
  }
  const sessionEnd = errors.findIndex((error) => classifyApiError(error) === "unauthorized");
  if (sessionEnd >= 0) return { status: "failed", error: errors[sessionEnd] };
  if (errors.length > 0 && errors.length === reads.length) return { status: "failed", error: errors[0] };
  return { status: "ok", ...days, refused: [...refused] };
}
