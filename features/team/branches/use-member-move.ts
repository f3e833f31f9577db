import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import { branchMoveTargets, branchWriteRefusal, branchWriteRefusalCopy, type ManagedBranch } from "./branch-rules";

export type MemberMove = {
  sourceBranchId: string;
  branches: readonly ManagedBranch[];
  /** Fails with the server's error. */
  onSubmit: (targetBranchId: string) => Promise<void>;
  onReload: () => void;
};

/** Where a branch's members go. */
export function useMemberMove({ sourceBranchId, branches, onSubmit, onReload }: MemberMove) {
  const targets = branchMoveTargets(branches, sourceBranchId);
  const [target, setTarget] = useState(targets[0]?.id ?? null);
  const [message, setMessage] = useState<string | null>(null);
  const { busy: isMoving, save } = useSave();
  const move = () =>
    save(async () => {
      if (!target) return;
      setMessage(null);
      try {
        await onSubmit(target);
      } catch (error) {
        setMessage(classifyWriteFailure(error) === "ambiguous" ? ambiguousSaveCopy : branchWriteRefusalCopy[branchWriteRefusal(error)]);
        onReload();
      }
    });
  return { targets, target, setTarget, message, isMoving, move };
}
