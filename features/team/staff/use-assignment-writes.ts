/*
 * Sends the two writes on an assignment and reports how they went. Both hooks have the same build:
 * useToldSave runs the work and returns busy and status, while the work itself says how to word
 * success and refusal, how to amend the held row and how to recognise the change in newer data. A
 * move goes through sendAttempt with a request key; an end goes out without one through
 * sendUnkeyed.
 */
import { gymApi } from "@/api/gym-api";
import { type SaveOwner, sendAttempt, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { shortId, type TeamAssignment } from "@/features/team/model/permission-model";
import { formatDateTime } from "@/ui/text/display-dates";
import { assignmentMoveAttemptEntity, endAssignmentReason, endFailureCopy, movedTo, moveFailureCopy, staffMoveSavedCopy } from "./staff-detail-rules";

type AssignmentWrite = {
  /** As read last. */
  assignment: TeamAssignment;
  businessId: string;
  /** Takes over what an answer says of the assignment. */
  amend: (change: (assignment: TeamAssignment) => TeamAssignment) => void;
  /** The section keeps both sheets as they are meanwhile. */
  onBusyChange: (busy: boolean) => void;
  onSaved: (sentence: string) => void;
};

export type MoveProps = AssignmentWrite & SaveOwner & { branches: readonly { id: string; name: string; status: string }[] };

/**
 * Moves somebody's home branch, from where they were when the form was opened. While the outcome is unclear, the same move is sent
 * again as it was, with its first reason.
 */
export function useMoveBranch(
  { accountId, businessId, assignment, amend, branches, onBusyChange, onSaved }: MoveProps,
  began: TeamAssignment,
  target: string | null,
) {
  const { busy, status, run } = useToldSave({ title: "Move home branch", about: began.displayName, facts: assignment, draft: target, onBusyChange, onSaved });
  const move = (toBranchId: string, reason: string) => {
    const { assignmentId, homeBranchId, displayName } = began;
    const send = () =>
      sendAttempt({
        accountId,
        businessId,
        command: "staff-move",
        entity: assignmentMoveAttemptEntity({ assignment: began, toBranchId }),
        setting: assignmentId,
        // The starting branch comes from began, not from the latest read, so the request states
        // what the form was opened on.
        build: (requestKey) => ({ assignmentId, toBranchId, expectedFromBranchId: homeBranchId, requestKey, reason: reason.trim() }),
        send: (api, payload) => api.teamStaff.moveBranch(payload),
        // Without an answer, the branch asked for stands in and the move counts as new. A branch
        // missing from the list goes by its short id.
        saved: (answer) => {
          const { toBranchId: reached, replayed } = answer ?? { toBranchId, replayed: false };
          return staffMoveSavedCopy({ displayName, toBranchName: branches.find(({ id }) => id === reached)?.name ?? shortId(reached), replayed });
        },
        refused: moveFailureCopy,
        // Applied to the row that amend hands over, not to began, so fields read since the form
        // was opened survive.
        amend: (answer) => amend((held) => movedTo(held, answer.toBranchId, branches)),
        // Tells from the newest row whether the move has happened, without needing its answer.
        isThere: (newest: TeamAssignment) => newest.homeBranchId === toBranchId,
      });
    run(send, { typed: reason.trim() });
  };
  return { busy, status, move };
}

export type EndProps = AssignmentWrite;

/** Ends somebody's access at once. Sent again, it is refused as already ended. */
export function useEndAssignment({ businessId, assignment, amend, onBusyChange, onSaved }: EndProps) {
  const { busy, status, run } = useToldSave({ title: "End assignment", about: assignment.displayName, facts: assignment, onBusyChange, onSaved });
  const end = (draft: string) => {
    const { assignmentId, displayName } = assignment;
    // Undefined for a blank draft; the spread below then adds no reason key to the request at all.
    const reason = endAssignmentReason(draft);
    const send = () =>
      sendUnkeyed(async () => gymApi(businessId).teamStaff.endAssignment({ assignmentId, ...(reason && { reason }) }), {
        saved: (answer) => `Assignment for ${displayName} ended${answer ? ` at ${formatDateTime(answer.endsAt)}` : ""}.`,
        refused: endFailureCopy,
        // Status and time are the server's; the reason is the one just sent, with null for none.
        amend: ({ status, endsAt }) => amend((held) => ({ ...held, status, endsAt, endReason: reason ?? null })),
        isThere: (newest: TeamAssignment) => newest.status === "ended",
      });
    run(send, { typed: draft.trim() });
  };
  return { busy, status, end };
}
