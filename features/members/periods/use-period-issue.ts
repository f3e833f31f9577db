import { use, useRef, useState } from "react";
import type { InferOutput } from "valibot";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { noteChange, whenRead } from "@/api/saves";
import { getStaffShift } from "@/api/session-epoch";
import type { membershipPeriodPreviewOutput } from "@/contracts/members/membership-periods";
import { useSave } from "@/data/saves/use-save";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { periodStatusLabel, sortPeriods } from "@/features/members/member-labels";
import { OpenRecord } from "@/features/members/record/open-record";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { formatDay } from "@/ui/text/display-dates";
import {
  type PeriodEntries,
  type PeriodErrors,
  type PeriodRequest,
  periodDatesMovedCopy,
  periodEntryKey,
  periodIssueFailureCopy,
  periodIssueRequest,
} from "./period-rules";

export type PeriodPreview = InferOutput<typeof membershipPeriodPreviewOutput>;

export type Dates = Pick<PeriodPreview, "startDate" | "lastValidDate">;

/**
 * `entryKey` names the values that a preview counts for. `earlier` is a period of unknown outcome that was found to be there, for
 * whoever goes on with other values.
 */
type PeriodPreviewState =
  | { status: "idle" }
  | { status: "pending" }
  | { status: "ready"; preview: PeriodPreview; entryKey: string; earlier?: Dates }
  | { status: "failed"; message: string };

const IDLE = { status: "idle" } as const;

export type PeriodIssue = { businessId: string; memberId: string; onRecorded: () => void };

/**
 * idle → pending → ready or failed: the server computes the dates of exactly the entered values, then staff confirm them, and
 * only then is anything written. Another plan or start leads back to idle, and so does a recording of unknown outcome whose period
 * is not there: the next check first looks for it again. With the same values it then counts as recorded.
 */
export function usePeriodIssue({ businessId, memberId, onRecorded }: PeriodIssue) {
  const [entries, setEntries] = useState<PeriodEntries>({ planKind: "quarterly", startDate: "", reason: "" });
  const [errors, setErrors] = useState<PeriodErrors>({});
  const [state, setState] = useState<PeriodPreviewState>(IDLE);
  const [recording, setRecording] = useState(false);
  const { memberName, amend } = use(OpenRecord);
  const { problem, forgetProblem, save } = useSave({ title: "Issue membership period", about: memberName });
  const newestCheck = useRef(0);

  const entryKey = periodEntryKey(entries);
  const ready = state.status === "ready" && state.entryKey === entryKey ? state : null;
  const preview = ready?.preview ?? null;
  const isReady = preview !== null && !preview.overlap;

  const dropPreview = () => {
    newestCheck.current += 1;
    setState(IDLE);
  };
  const change = (changed: Partial<PeriodEntries>) => {
    setEntries((before) => ({ ...before, ...changed }));
    setErrors({});
    if (changed.reason === undefined) dropPreview();
  };

  const askForDates = ({ reason: _, ...question }: PeriodRequest) => gymApi(businessId).membershipPeriods.preview(question);

  const checkDates = async (request: PeriodRequest) => {
    const check = ++newestCheck.current;
    forgetProblem();
    setState({ status: "pending" });
    let next: PeriodPreviewState;
    try {
      // The server takes no request key, and with a blank start a second recording would only follow the first.
      const earlier = await findUnclear({ businessId, memberId });
      const isRecorded = earlier?.entryKey === entryKey;
      next = isRecorded ? IDLE : { status: "ready", preview: await askForDates(request), entryKey, earlier: earlier?.dates };
      // The record may not show it yet, nor a colleague's period that is in the way.
      if (earlier || (next.status === "ready" && next.preview.overlap)) noteChange();
      if (isRecorded) await whenRead();
    } catch {
      next = { status: "failed", message: "The dates could not be checked. Try again." };
    }
    if (check !== newestCheck.current) return;
    setState(next);
    if (next.status === "failed") return;
    unclearPeriods.delete(memberId);
    if (next.status === "idle") onRecorded();
  };

  const record = async (request: PeriodRequest, dates: PeriodPreview) => {
    const shift = getStaffShift();
    let isSent = false;
    try {
      // The server works a blank start out anew: behind a period that somebody else has recorded meanwhile.
      const now = request.startDate ? dates : await askForDates(request);
      if (!haveSameDates(now, dates)) {
        setState({ status: "ready", preview: now, entryKey });
        // The record behind the form lacks that period.
        noteChange();
        return { message: periodDatesMovedCopy, mayBeSaved: false };
      }
      isSent = true;
      const period = await gymApi(businessId).membershipPeriods.create(request);
      amend((record) => ({ ...record, periods: sortPeriods([period, ...record.periods.filter(({ id }) => id !== period.id)]) }));
    } catch (error) {
      const isUnclear = isSent && classifyWriteFailure(error) === "ambiguous";
      if (isUnclear) {
        unclearPeriods.set(memberId, { shift, entryKey, dates });
        dropPreview();
      }
      // Often only the answer was lost. A period that lands later yet is found by the next check.
      const found = isUnclear ? await findUnclear({ businessId, memberId }).catch(() => null) : null;
      if (!found) {
        // The session may have ended with the answer: its sentence would go with the form.
        await whenRead();
        return { message: periodIssueFailureCopy(error), kind: readFailure(error).kind, mayBeSaved: isUnclear };
      }
      unclearPeriods.delete(memberId);
    }
    await whenRead();
    onRecorded();
    return null;
  };

  const submit = () => {
    const checked = periodIssueRequest(memberId, entries);
    setErrors(checked.kind === "invalid" ? checked.errors : {});
    if (checked.kind === "invalid") return;
    if (!isReady) return void checkDates(checked.request);
    // Also a question asked twice would record two periods, one after the other.
    save(async () => {
      if (!(await confirmRecording(preview))) return null;
      setRecording(true);
      const problem = await record(checked.request, preview);
      setRecording(false);
      return problem && { ...problem, typed: [entries.startDate, entries.reason].filter(Boolean).join("\n") };
    });
  };

  return { entries, errors, change, state, preview, earlier: ready?.earlier, isReady, problem, recording, submit };
}

type UnclearPeriod = { shift: number; entryKey: string; dates: Dates };

/** Of each member, a recording whose outcome nobody knows. It outlives the form, but not the shift of whoever sent it. */
const unclearPeriods = new Map<string, UnclearPeriod>();

/** Whoever opens the form on a record that shows the period by now wants to record another one. */
export function forgetShownPeriod(memberId: string, shown: readonly Dates[]): void {
  const unclear = unclearPeriods.get(memberId);
  if (unclear && hasPeriod(shown, unclear)) unclearPeriods.delete(memberId);
}

/** The recording, if its period is there after all. */
async function findUnclear({ businessId, memberId }: { businessId: string; memberId: string }): Promise<UnclearPeriod | null> {
  const unclear = unclearPeriods.get(memberId);
  if (unclear?.shift !== getStaffShift()) return null;
  const { periods } = await gymApi(businessId).membershipPeriods.list({ memberId });
  return hasPeriod(periods, unclear) ? unclear : null;
}

/** No other one stood at its dates when they were checked. */
const hasPeriod = (periods: readonly Dates[], { dates }: UnclearPeriod) => periods.some((period) => haveSameDates(period, dates));

function haveSameDates(one: Dates, other: Dates): boolean {
  return one.startDate === other.startDate && one.lastValidDate === other.lastValidDate;
}

function confirmRecording({ startDate, lastValidDate, status }: PeriodPreview): Promise<boolean> {
  const dates = `Starts ${formatDay(startDate)}, last valid day ${formatDay(lastValidDate)} (${periodStatusLabel(status)}).`;
  return confirmDialog({
    title: "Record this membership period?",
    message: `${dates} This writes to the member's paid history.`,
    cancelLabel: "Cancel",
    confirmLabel: "Record period",
  });
}
