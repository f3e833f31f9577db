import { useEffect, useReducer, useRef, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { notifyWriteSucceeded } from "@/data/local/sync-engine";
import { buildCheckInEnqueue } from "@/data/outbox/kinds/check-in";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import { type Kept, keepOnPhone, sendOrKeep } from "@/data/saves/send-or-keep";
import { announce } from "@/platform/page/announce";
import { type CheckInAttempt, liveCheckInAttemptStore } from "./attempt-store";
import {
  ATTEMPT_NOT_SAVED_COPY,
  BRANCH_GONE_COPY,
  KEY_NOT_CLEARED_COPY,
  MEMBER_ARCHIVED_COPY,
  NOT_CONFIRMED_COPY,
  NOT_QUEUED_COPY,
  OTHER_VISIT_COPY,
  REARMED_COPY,
  RESOLVING_COPY,
  recordFailureCopy,
  resolveFailureCopy,
} from "./check-in-copy";
import {
  branchWarningNotice,
  type CheckInState,
  checkInDefaultBranch,
  checkInReducer,
  newCheckInRequestKey,
  type RecordedVisit,
  savedAttemptBranchUsable,
  startCheckIn,
} from "./check-in-state";
import { type CheckInFailureKind, type CheckInRefusal, failureKind, refusalKind } from "./failure-kind";
import { memberIdOnServer } from "./member-id-on-server";

export type LiveCheckInProps = {
  accountId: string;
  businessId: string;
  member: { id: string; memberNumber: string; displayName: string; status: string };
  branches: readonly { id: string; name: string }[];
  context: { assignmentId: string };
  /** An attempt whose outcome nobody knows yet; it is settled before anything new is sent. */
  pendingAttempt: CheckInAttempt | null;
  /** Reads member, branches and assignment again and opens the form anew. */
  onRefreshContext: () => void;
};

/** "resolving" asks the server what became of the saved attempt; "resolved-empty" found nothing and armed it again. */
export type CheckInOutcome = CheckInFailureKind | "resolving" | "resolved-empty" | null;

export type LiveCheckIn = {
  state: CheckInState;
  saved: CheckInAttempt | null;
  savedOffline: boolean;
  outcome: CheckInOutcome;
  detail: string;
  mayRecord: boolean;
  record: () => void;
  resolve: () => void;
  chooseBranch: (branchId: string) => void;
  recordAnother: () => void;
};

const CLOSED_TO_RECORDING: readonly CheckInOutcome[] = ["forbidden", "conflict", "resolving", "bad-request", "not-found"];

/**
 * Records one visit exactly once. The attempt is stored before the server is asked, goes out under one key however often,
 * and is forgotten only when its outcome is known or the outbox holds it.
 */
export function useLiveCheckIn(props: LiveCheckInProps): LiveCheckIn {
  const { accountId, businessId, member, branches, context, pendingAttempt, onRefreshContext } = props;
  const [state, dispatch] = useReducer(checkInReducer, null, () =>
    startCheckIn(checkInDefaultBranch(branches, pendingAttempt?.branchId), pendingAttempt?.requestKey ?? newCheckInRequestKey()),
  );
  const [saved, setSaved] = useState(pendingAttempt);
  const [savedOffline, setSavedOffline] = useState(false);
  const [result, setResult] = useState<{ outcome: CheckInOutcome; detail: string }>(
    pendingAttempt ? { outcome: "resolving", detail: RESOLVING_COPY } : { outcome: null, detail: "" },
  );
  const expectedAssignmentId = useRef(pendingAttempt?.expectedAssignmentId ?? context.assignmentId);
  const followsFence = useRef(false);
  const busy = useRef(false);

  const isActive = member.status === "active";
  const { outcome, detail } = result;
  const mayRecord =
    isActive &&
    !savedOffline &&
    savedAttemptBranchUsable(branches, state.branchId) &&
    (state.status === "idle" || state.status === "failed") &&
    (!saved || outcome === "resolved-empty") &&
    !CLOSED_TO_RECORDING.includes(outcome);

  const visits = () => gymApi(businessId).attendanceVisits;
  const store = {
    write: (attempt: CheckInAttempt) => liveCheckInAttemptStore.write(accountId, businessId, member.id, attempt),
    clear: () => liveCheckInAttemptStore.clear(accountId, businessId, member.id),
  };

  const show = (next: CheckInOutcome, text: string) => setResult({ outcome: next, detail: text });
  const fail = (message: string) => {
    dispatch({ type: "submit" });
    dispatch({ type: "failed", message });
  };
  /** The outcome's text on the screen is read out by itself. */
  const tell = (next: CheckInOutcome, text: string) => {
    show(next, text);
    fail(text);
  };

  /** One thing at a time: a second tap finds the first still at work. */
  const alone = async (work: () => Promise<void>) => {
    if (busy.current) return;
    busy.current = true;
    await work();
    busy.current = false;
  };

  const finish = async (visit: RecordedVisit) => {
    followsFence.current = false;
    await store.clear().catch(() => undefined);
    setSaved(null);
    show(null, "");
    dispatch({ type: "submit" });
    dispatch({ type: "recorded", visit });
    notifyWriteSucceeded({ accountId, businessId });
    announce(["Live check-in recorded.", branchWarningNotice(visit)].filter(Boolean).join(" "));
  };

  const resolveAttempt = async (attempt: CheckInAttempt, afterFence: boolean) => {
    show("resolving", RESOLVING_COPY);
    try {
      const memberId = await memberIdOnServer({ accountId, businessId, memberId: member.id });
      const { visit } = await visits().resolve({ memberId, requestKey: attempt.requestKey });
      if (visit && visit.memberId === memberId && visit.branchId === attempt.branchId) return await finish(visit);
      if (visit) return tell("conflict", OTHER_VISIT_COPY);
      if (afterFence) {
        followsFence.current = false;
        return onRefreshContext();
      }
      if (!isActive || !savedAttemptBranchUsable(branches, attempt.branchId)) {
        await store.clear();
        setSaved(null);
        return tell("not-found", isActive ? BRANCH_GONE_COPY : MEMBER_ARCHIVED_COPY);
      }
      const rearmed = { ...attempt, expectedAssignmentId: context.assignmentId };
      await store.write(rearmed);
      expectedAssignmentId.current = context.assignmentId;
      setSaved(rearmed);
      tell("resolved-empty", REARMED_COPY);
    } catch (error) {
      const kind = failureKind(error);
      tell(kind === "not-found" ? "unavailable" : kind, resolveFailureCopy(kind));
    }
  };

  const showKept = async (kept: Kept) => {
    if (kept.kind === "refused") return tell("forbidden", kept.message);
    if (kept.kind === "failed") {
      show("unavailable", NOT_QUEUED_COPY);
      return fail(NOT_CONFIRMED_COPY);
    }
    await store.clear().catch(() => undefined);
    setSaved(null);
    show(null, "");
    setSavedOffline(true);
    fail(OFFLINE_SAVED_COPY);
  };

  const refuse = async (kind: CheckInRefusal, attempt: CheckInAttempt) => {
    show(kind, recordFailureCopy[kind]);
    fail(NOT_CONFIRMED_COPY);
    if (kind === "bad-request" || kind === "not-found") {
      try {
        await store.clear();
        setSaved(null);
      } catch {
        show("conflict", KEY_NOT_CLEARED_COPY);
      }
    }
    if (kind === "conflict") {
      followsFence.current = true;
      await resolveAttempt(attempt, true);
    }
  };

  const record = async () => {
    const attempt = { branchId: state.branchId, requestKey: state.requestKey, expectedAssignmentId: expectedAssignmentId.current };
    dispatch({ type: "submit" });
    show(null, "");
    try {
      await store.write(attempt);
    } catch {
      show("unavailable", ATTEMPT_NOT_SAVED_COPY);
      return fail("Attempt could not be saved.");
    }
    setSaved(attempt);
    const tappedAt = new Date().toISOString();
    const memberId = await memberIdOnServer({ accountId, businessId, memberId: member.id });
    const sent = await sendOrKeep({
      live: isLocalOptimisticId(memberId) ? null : () => visits().record({ memberId, ...attempt }),
      classify: refusalKind,
      keep: () =>
        keepOnPhone({ accountId, businessId }, buildCheckInEnqueue({ ...attempt, key: attempt.requestKey, memberId, occurredAt: tappedAt }), attempt.branchId),
    });
    if (sent.kind === "saved") return finish(sent.answer);
    await (sent.kind === "failed" ? refuse(sent.failure, attempt) : showKept(sent.kept));
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: the attempt that the form was opened with is settled once.
  useEffect(() => {
    if (pendingAttempt) void alone(() => resolveAttempt(pendingAttempt, false));
  }, []);

  return {
    state,
    saved,
    savedOffline,
    outcome,
    detail,
    mayRecord,
    record: () => {
      if (mayRecord) void alone(record);
    },
    resolve: () => {
      if (saved) void alone(() => resolveAttempt(saved, followsFence.current));
    },
    chooseBranch: (branchId) => {
      dispatch({ type: "chooseBranch", branchId, requestKey: newCheckInRequestKey() });
      setResult((previous) => ({ ...previous, outcome: null }));
    },
    recordAnother: () => {
      dispatch({ type: "recordAnother", branchId: checkInDefaultBranch(branches), requestKey: newCheckInRequestKey() });
      show(null, "");
    },
  };
}
