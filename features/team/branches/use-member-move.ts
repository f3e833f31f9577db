/*
 * Moves the members of one branch to another in a single request. It offers the other active
 * branches as targets, sends the move as a told save and works out the new counts of both branches
 * from the answer.
 */
import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { branchMoveTargets, branchWriteRefusal, branchWriteRefusalCopy, countedMembers, type ManagedBranch } from "./branch-rules";

export type MemberMove = {
  businessId: string;
  /** As it was when the form was opened. */
  source: ManagedBranch;
  /** As read last. */
  branches: readonly ManagedBranch[];
  /** Takes a branch as the move has left it. */
  onAnswer: (branch: ManagedBranch) => void;
  onSaved: (text: string) => void;
};

/** Where a branch's members go. */
export function useMemberMove({ businessId, source, branches, onAnswer, onSaved }: MemberMove) {
  const branchId = source.id;
  const targets = branchMoveTargets(branches, branchId);
  // The first target is chosen on mount only; a list that is read later doesn't change the choice.
  const [target, setTarget] = useState(targets[0]?.id ?? null);
  const { busy, status, run } = useToldSave({ title: "Move members", about: source.name, facts: branches, draft: target, onSaved });
  const move = () => {
    if (!target) return;
    run(() =>
      sendUnkeyed(async () => gymApi(businessId).branches.moveMembers({ branchId, targetBranchId: target }), {
        // Without an answer, the count at opening and the chosen target stand in for it: 5 members
        // on roll give "Moved 5 members to South."
        saved: (answer) => {
          const { moved, targetBranchId } = answer ?? { moved: source.activeMemberCount, targetBranchId: target };
          return `Moved ${countedMembers(moved)} to ${branches.find(({ id }) => id === targetBranchId)?.name ?? "the target branch"}.`;
        },
        // The source drops to 0 and the target gains what was moved: 12 members and 5 moved make
        // 17. Both start from the list as it was when the move began.
        amend: ({ moved, targetBranchId }) => {
          for (const branch of branches) {
            if (branch.id === branchId) onAnswer({ ...branch, activeMemberCount: 0 });
            if (branch.id === targetBranchId) onAnswer({ ...branch, activeMemberCount: branch.activeMemberCount + moved });
          }
        },
        refused: (error) => branchWriteRefusalCopy[branchWriteRefusal(error)],
        // A source without members in a newer list is taken as the sign that the move went
        // through.
        isThere: (newest: readonly ManagedBranch[]) => newest.some(({ id, activeMemberCount }) => id === branchId && activeMemberCount === 0),
      }),
    );
  };
  return { targets, target, setTarget, status, isMoving: busy, move };
}
