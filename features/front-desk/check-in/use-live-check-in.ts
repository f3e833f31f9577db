import { useEffect, useReducer } from "react";
import { gymApi } from "@/api/gym-api";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { buildCheckInEnqueue } from "@/data/outbox/kinds/check-in";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { type Kept, keepOnPhone, sendOrKeep } from "@/data/saves/send-or-keep";
import { type SaveProblem, useSave } from "@/data/saves/use-save";
import { announce } from "@/platform/page/announce";
import { useIsInFront } from "@/platform/page/in-front";
import { type CheckInAttempt, liveCheckInAttemptStore } from "./check-in-attempt-store";
import {
  ATTEMPT_NOT_SAVED_COPY,
  BRANCH_GONE_COPY,
  KEY_NOT_CLEARED_COPY,
  MEMBER_ARCHIVED_COPY,
  NOT_CONFIRMED_TITLE,
  NOT_QUEUED_COPY,
  NOT_RECORDED_COPY,
  OTHER_VISIT_COPY,
  REARMED_COPY,
  recordFailureCopy,
  resolveFailureCopy,
} from "./check-in-copy";
import {
  branchWarningNotice,
  type CheckInProblem,
  type CheckInState,
  checkInDefaultBranch,
  checkInReducer,
  maySubmit,
  newCheckInRequestKey,
  type RecordedVisit,
  savedAttemptBranchUsable,
  startCheckIn,
} from "./check-in-state";
import { type CheckInRefusal, failureKind, refusalKind } from "./failure-kind";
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

export type LiveCheckIn = {
  state: CheckInState;
  mayRecord: boolean;
  record: () => void;
  resolve: () => void;
  chooseBranch: (branchId: string) => void;
  recordAnother: () => void;
};

/**
 * Records one visit exactly once. The attempt is stored before the server is asked, goes out under one key however often,
 * and is forgotten only when its outcome is known or the outbox holds it.
 */
export function useLiveCheckIn(props: LiveCheckInProps): LiveCheckIn {
  const { accountId, businessId, member, branches, context, pendingAttempt, onRefreshContext } = props;
  const [state, dispatch] = useReducer(checkInReducer, null, () =>
    startCheckIn(checkInDefaultBranch(branches, pendingAttempt?.branchId), pendingAttempt?.requestKey ?? newCheckInRequestKey(), pendingAttempt),
  );
  const { save } = useSave({ title: NOT_CONFIRMED_TITLE, about: member.displayName });
  const isInFront = useIsInFront();
  const scope = { accountId, businessId };
  const isActive = member.status === "active";
  const mayRecord = isActive && savedAttemptBranchUsable(branches, state.branchId) && maySubmit(state);

  const visits = () => gymApi(businessId).attendanceVisits;
  /** The next form finds the attempt under the id that the member has by then. */
  const owner = async () => [accountId, businessId, await memberIdOnServer({ ...scope, memberId: member.id })] as const;
  const note = async (attempt: CheckInAttempt) => {
    await liveCheckInAttemptStore.write(...(await owner()), attempt);
    dispatch({ type: "noted", saved: attempt });
  };
  const forget = async () => {
    await liveCheckInAttemptStore.clear(...(await owner()));
    dispatch({ type: "noted", saved: null });
  };
  // What a save gives is told to whoever has left the form by then.
  const fail = (problem: CheckInProblem, message: string, afterFence = false): string => {
    dispatch({ type: "failed", problem, message, afterFence });
    return message;
  };

  const finish = async (visit: RecordedVisit): Promise<null> => {
    void keepAnswer(scope, "visits", visit);
    await forget().catch(() => undefined);
    dispatch({ type: "recorded", visit });
    announce(["Live check-in recorded.", branchWarningNotice(visit)].filter(Boolean).join(" "));
    return null;
  };

  const resolveAttempt = async (attempt: CheckInAttempt, afterFence = false): Promise<SaveProblem | null> => {
    dispatch({ type: "resolve" });
    try {
      const memberId = await memberIdOnServer({ ...scope, memberId: member.id });
      const { visit } = await visits().resolve({ memberId, requestKey: attempt.requestKey });
      if (visit?.invalid) {
        // It was taken back meanwhile, so that nobody is checked in by it: the form begins anew.
        await forget();
        onRefreshContext();
        return null;
      }
      if (visit && visit.memberId === memberId && visit.branchId === attempt.branchId) return await finish(visit);
      if (visit) return fail("conflict", OTHER_VISIT_COPY);
      if (afterFence) {
        // The form that is opened anew tells what came of the attempt, but only to whoever is there.
        if (!isInFront()) return fail("unavailable", NOT_RECORDED_COPY, true);
        onRefreshContext();
        return null;
      }
      if (!isActive || !savedAttemptBranchUsable(branches, attempt.branchId)) {
        await forget();
        return fail("not-found", isActive ? BRANCH_GONE_COPY : MEMBER_ARCHIVED_COPY);
      }
      await note({ ...attempt, expectedAssignmentId: context.assignmentId });
      return fail("resolved-empty", REARMED_COPY);
    } catch (error) {
      const kind = failureKind(error);
      return { message: fail(kind === "not-found" ? "unavailable" : kind, resolveFailureCopy(kind), afterFence), mayBeSaved: true };
    }
  };

  const showKept = async (kept: Kept, tappedAt: string) => {
    if (kept.kind === "refused") return { message: fail("forbidden", kept.message), mayBeSaved: true };
    if (kept.kind === "failed") return { message: fail("unavailable", NOT_QUEUED_COPY), mayBeSaved: true };
    await forget().catch(() => undefined);
    dispatch({ type: "kept", tappedAt });
    return null;
  };

  const refuse = async (kind: CheckInRefusal, attempt: CheckInAttempt) => {
    if (kind === "conflict") return resolveAttempt(attempt, true);
    if (kind === "bad-request" || kind === "not-found") {
      // Refused for good: nothing is left to be settled.
      const isForgotten = await forget().then(
        () => true,
        () => false,
      );
      if (!isForgotten) return fail("conflict", KEY_NOT_CLEARED_COPY);
    }
    return { kind, message: fail(kind, recordFailureCopy[kind]) };
  };

  const record = async () => {
    const { branchId, requestKey, saved } = state;
    const attempt = { branchId, requestKey, expectedAssignmentId: saved?.expectedAssignmentId ?? context.assignmentId };
    dispatch({ type: "submit" });
    try {
      await note(attempt);
    } catch {
      return fail("unavailable", ATTEMPT_NOT_SAVED_COPY);
    }
    const occurredAt = new Date().toISOString();
    const memberId = await memberIdOnServer({ ...scope, memberId: member.id });
    const sent = await sendOrKeep({
      live: isLocalOptimisticId(memberId) ? null : () => visits().record({ memberId, ...attempt }),
      classify: refusalKind,
      keep: () => keepOnPhone(scope, buildCheckInEnqueue({ ...attempt, key: requestKey, memberId, occurredAt }), branchId),
    });
    if (sent.kind === "saved") return finish(sent.answer);
    return sent.kind === "failed" ? refuse(sent.failure, attempt) : showKept(sent.kept, occurredAt);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: the attempt that the form was opened with is settled once.
  useEffect(() => {
    if (pendingAttempt) save(() => resolveAttempt(pendingAttempt));
  }, []);

  return {
    state,
    mayRecord,
    record: () => {
      if (mayRecord) save(record);
    },
    resolve: () => {
      const { saved } = state;
      if (saved) save(() => resolveAttempt(saved, state.status === "failed" && state.afterFence));
    },
    chooseBranch: (branchId) => dispatch({ type: "chooseBranch", branchId, requestKey: newCheckInRequestKey() }),
    recordAnother: () => dispatch({ type: "recordAnother", branchId: checkInDefaultBranch(branches), requestKey: newCheckInRequestKey() }),
  };
}
