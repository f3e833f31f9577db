import { useEffect, useRef, useState } from "react";
import { safeZone } from "@/data/local/business-date";
import { OfflineGateError } from "@/data/outbox/offline-save-rights";
import { OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import { useSave } from "@/data/saves/use-save";
import type { VisitContext } from "@/features/attendance/day/attendance-rights";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { announce } from "@/platform/page/announce";
import {
  activeMissedVisitAttempt,
  classifyMissedVisitFailure,
  type MissedVisitAttempt,
  missedVisitAttemptToKeep,
  missedVisitFailureCopy,
  startMissedVisitAttempt,
} from "./missed-visit-attempt";
import { type MemberAttemptStore, missedVisitAttemptStore } from "./missed-visit-attempt-store";
import {
  type BranchChoice,
  buildMissedVisitInput,
  canRecordMissedVisit,
  type MissedVisitDraft,
  type MissedVisitErrors,
  type MissedVisitInput,
  missedVisitArrivalDraft,
  missedVisitBranchOptions,
  missedVisitDefaultBranch,
  missedVisitToday,
  newMissedVisitRequestKey,
} from "./missed-visit-rules";

export type RecordedMissedVisit = { arrivedAt: string; branchId: string; retrospectiveReason: string | null };

export type MissedVisitFormProps<Visit extends RecordedMissedVisit = RecordedMissedVisit> = {
  accountId: string;
  businessId: string;
  memberId: string;
  memberName: string;
  branches: readonly BranchChoice[];
  context: MissedVisitContext;
  /** Goes up by one with each back request of the system. */
  closeRequests?: number;
  /** Asks the server. */
  onRecord: (request: MissedVisitInput) => Promise<Visit>;
  onClose: () => void;
  /** Keeps a recording that got no answer on this phone, under the same key. */
  onOfflineSave?: (request: MissedVisitInput) => Promise<void>;
};

type MissedVisitContext = Pick<
  VisitContext,
  "assignmentId" | "businessTimezone" | "canRecordRetrospective" | "retrospectiveBusinessWide" | "retrospectiveBranchIds"
>;

/** Which question stands open: whether to leave an unconfirmed recording, or to give it up for a new one. */
type MissedVisitQuestion = "close" | "new" | null;

/** Without a choice the branch is the only one, and the date follows the gym's today. */
const NOTHING_TYPED: MissedVisitDraft = { branchId: "", date: "", time: "", reason: "" };

const NOT_QUEUED_COPY = "This phone could not save the recording. Retry the same recording.";

/** Records a missed visit once: what may have reached the server goes out again under its own key only. */
export function useMissedVisit<Visit extends RecordedMissedVisit>(props: MissedVisitFormProps<Visit>) {
  const { accountId, businessId, memberId, memberName, branches, context, closeRequests = 0, onRecord, onClose, onOfflineSave } = props;
  const store = missedVisitAttemptStore.forMember(accountId, businessId, memberId);
  const timezone = safeZone(context.businessTimezone);
  const today = useBusinessToday(timezone);
  const [opened] = useState(() => openedWith(store, timezone));
  const [typed, setTyped] = useState<MissedVisitDraft>(opened?.draft ?? NOTHING_TYPED);
  const [held, setHeld] = useState<MissedVisitAttempt | null>(opened?.attempt ?? null);
  const [errors, setErrors] = useState<MissedVisitErrors>({});
  const [recorded, setRecorded] = useState<Visit | null>(null);
  /** The request key under which it was kept on this phone. */
  const [keptAs, setKeptAs] = useState<string | null>(null);
  const [question, setQuestion] = useState<MissedVisitQuestion>(null);
  const { busy, problem, forgetProblem, save } = useSave({ title: "Record missed visit", about: memberName });

  const choices = missedVisitBranchOptions(branches, context);
  const draft = { ...typed, branchId: missedVisitDefaultBranch(choices, typed.branchId), date: typed.date || today };
  const active = activeMissedVisitAttempt(held, draft, timezone);
  const isStale = held !== null && active === null;
  const isAllowed = canRecordMissedVisit(context);
  const mayRecord = keptAs === null && held?.state !== "quarantined" && !isStale && isAllowed && draft.branchId !== "";

  /** The store follows at once: the form may be gone before the next step. */
  const hold = (attempt: MissedVisitAttempt | null) => {
    setHeld(attempt);
    if (attempt) store.write(attempt);
    else store.clear();
  };

  const settle = (announcement: string) => {
    hold(null);
    setErrors({});
    setQuestion(null);
    announce(announcement);
  };

  const keepOffline = async (keep: NonNullable<typeof onOfflineSave>, attempt: MissedVisitAttempt, request: MissedVisitInput) => {
    try {
      await keep(request);
    } catch (error) {
      // The server may have it: from here on no refusal lets it go.
      hold(missedVisitAttemptToKeep(attempt, "unavailable"));
      return { message: (error instanceof OfflineGateError && error.message) || NOT_QUEUED_COPY, mayBeSaved: true };
    }
    settle(OFFLINE_SAVED_COPY);
    setKeptAs(request.requestKey);
    return null;
  };

  const record = async () => {
    setErrors({});
    setQuestion((open) => (open === "new" ? null : open));
    let attempt = active;
    if (!attempt) {
      const facts = { memberId, expectedAssignmentId: context.assignmentId, requestKey: newMissedVisitRequestKey() };
      const now = new Date();
      const built = buildMissedVisitInput({ ...facts, draft, today: missedVisitToday(now, timezone), timezone, now });
      if (built.kind === "invalid") {
        setErrors(built.errors);
        return null;
      }
      attempt = startMissedVisitAttempt(built.input);
    }
    hold(attempt);
    const { state: _, ...sent } = attempt;
    const request = { memberId, ...sent };
    let visit: Visit;
    try {
      visit = await onRecord(request);
    } catch (error) {
      const kind = classifyMissedVisitFailure(error);
      if (kind === "unavailable" && onOfflineSave) return keepOffline(onOfflineSave, attempt, request);
      const kept = missedVisitAttemptToKeep(attempt, kind);
      hold(kept);
      return { message: missedVisitFailureCopy[kind], kind, typed: kept ? "" : `${draft.date} ${draft.time}\n${draft.reason}` };
    }
    settle("Missed visit recorded.");
    setRecorded(visit);
    setTyped(({ date }) => ({ ...NOTHING_TYPED, date: date === today ? "" : date }));
    return null;
  };

  const close = () => {
    if (held) setQuestion("close");
    else onClose();
  };

  const seenRequests = useRef(closeRequests);
  useEffect(() => {
    if (closeRequests === seenRequests.current) return;
    seenRequests.current = closeRequests;
    if (busy) return;
    if (!held) onClose();
    else setQuestion(question ? null : "close");
  }, [closeRequests, busy, held, question, onClose]);

  return {
    timezone,
    today,
    choices,
    draft,
    errors,
    recorded,
    keptAs,
    question,
    problem,
    busy,
    isAllowed,
    mayRecord: mayRecord && !busy,
    heldState: held?.state ?? null,
    isStale,
    change(values: Partial<MissedVisitDraft>) {
      // What was entered before midnight stays a visit of the day that stood there.
      setTyped((before) => ({ ...before, date: draft.date, ...values }));
      setErrors({});
      forgetProblem();
    },
    record: () => save(record),
    ask: setQuestion,
    close,
    leave: onClose,
    startAnew() {
      hold(null);
      setErrors({});
      forgetProblem();
      setQuestion(null);
    },
  };
}

export type MissedVisit = ReturnType<typeof useMissedVisit>;

/** An unconfirmed recording of this member, with the form as it was. */
function openedWith(store: MemberAttemptStore, timezone: string): { attempt: MissedVisitAttempt; draft: MissedVisitDraft } | null {
  const attempt = store.read();
  if (!attempt) return null;
  const arrival = missedVisitArrivalDraft(attempt.arrivedAt, timezone);
  if (!arrival) {
    store.clear();
    return null;
  }
  return { attempt, draft: { ...arrival, branchId: attempt.branchId, reason: attempt.reason } };
}
