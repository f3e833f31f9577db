import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { newRequestKey } from "@/api/request-key";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useSave } from "@/data/saves/use-save";
import { attemptScope, withTimeout } from "@/data/saves/write-attempts";
import { shortId, type TeamAssignment } from "@/features/team/model/permission-model";
import { formatDateTime } from "@/ui/text/display-dates";
import { assignmentMoveAttemptEntity, endAssignmentReason, endFailureCopy, moveFailureCopy, staffMoveSavedCopy } from "./staff-detail-rules";

type AssignmentWrite = {
  assignment: TeamAssignment;
  businessId: string;
  /** The section keeps both sheets as they are meanwhile. */
  onBusyChange: (busy: boolean) => void;
};

export type MoveProps = AssignmentWrite & {
  accountId: string;
  branches: readonly { id: string; name: string; status: string }[];
  onSaved: (sentence: string) => void;
};

/** Moves somebody's home branch. While the outcome is unclear, the same move is sent again as it was, with its first reason. */
export function useMoveBranch({ accountId, businessId, assignment, branches, onBusyChange, onSaved }: MoveProps) {
  const { busy, error, run } = useAssignmentWrite(onBusyChange);
  const move = (toBranchId: string, reason: string) =>
    run(async () => {
      const { assignmentId, homeBranchId, displayName } = assignment;
      const entity = assignmentMoveAttemptEntity({ assignment, toBranchId });
      const outcome = await sendAttempt({
        scope: attemptScope({ accountId, businessId, command: "staff-move", entity }),
        mint: () => newRequestKey("staff-move"),
        build: (requestKey) => ({ assignmentId, toBranchId, expectedFromBranchId: homeBranchId, requestKey, reason: reason.trim() }),
        send: async (payload) => gymApi(businessId).teamStaff.moveBranch(payload),
      });
      if (outcome.kind !== "saved") return moveFailureCopy(outcome.error);
      const { toBranchId: reached, replayed } = outcome.answer;
      const toBranchName = branches.find(({ id }) => id === reached)?.name ?? shortId(reached);
      onSaved(staffMoveSavedCopy({ displayName, toBranchName, replayed }));
      return null;
    });
  return { busy, error, move };
}

export type EndProps = AssignmentWrite & { onEnded: (sentence: string) => void };

/** Ends somebody's access at once. Sent again, it is refused as already ended. */
export function useEndAssignment({ businessId, assignment, onBusyChange, onEnded }: EndProps) {
  const { busy, error, run } = useAssignmentWrite(onBusyChange);
  const end = (draft: string) =>
    run(async () => {
      const { assignmentId, displayName } = assignment;
      const reason = endAssignmentReason(draft);
      try {
        const { endsAt } = await withTimeout(send({ assignmentId, ...(reason && { reason }) }));
        onEnded(`Assignment for ${displayName} ended at ${formatDateTime(endsAt)}.`);
        return null;
      } catch (failure) {
        return endFailureCopy(failure);
      }
    });
  const send = async (ending: { assignmentId: string; reason?: string }) => gymApi(businessId).teamStaff.endAssignment(ending);
  return { busy, error, end };
}

/** One write at a time; the work gives the sentence of a failure. */
function useAssignmentWrite(onBusyChange: (busy: boolean) => void) {
  const { busy, save } = useSave();
  const [error, setError] = useState<string | null>(null);
  const run = (work: () => Promise<string | null>) =>
    save(async () => {
      onBusyChange(true);
      setError(null);
      setError(await work());
      onBusyChange(false);
    });
  return { busy, error, run };
}
