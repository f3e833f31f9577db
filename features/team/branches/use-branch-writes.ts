import { useRef, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { ambiguousSaveCopy, classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
import { branchDeactivationFailureCopy, branchWriteRefusal, branchWriteRefusalCopy, countedMembers, type ManagedBranch } from "./branch-rules";

export type BranchWritesProps = {
  branches: readonly ManagedBranch[];
  businessId: string;
  /** After a write that succeeded, with what to say about it. */
  onChanged: (text: string) => void;
  /** After a write that failed: the list then shows what the server holds. */
  onReload: () => void;
};

export type BranchSheet = { kind: "add" } | { kind: "rename" | "move" | "deactivate"; branch: ManagedBranch };
/** A sheet announces its failure itself; what it leaves behind is only there to be read. */
type BranchFailure = { text: string; fromSheet: boolean };
export type BranchWrites = ReturnType<typeof useBranchWrites>;
type Action = "create" | "rename" | "deactivate" | "reactivate";

/**
 * One write at a time, and one sheet. Moving members runs beside that guard, so that its sheet can be closed meanwhile; every
 * success closes whatever sheet is open by then.
 */
export function useBranchWrites({ branches, businessId, onChanged, onReload }: BranchWritesProps) {
  const isRunning = useRef(false);
  const [busyAction, setBusyAction] = useState<Action | null>(null);
  const [failure, setFailure] = useState<BranchFailure | null>(null);
  // A closed sheet keeps its subject while it slides away. Each opening begins with an empty form.
  const [sheet, setSheet] = useState<{ isOpen: boolean; opening: number; subject: BranchSheet }>({ isOpen: false, opening: 0, subject: { kind: "add" } });

  const closeSheet = () => setSheet((held) => ({ ...held, isOpen: false }));
  const settle = (text: string) => {
    closeSheet();
    setFailure(null);
    onChanged(text);
  };
  /** Ends with the write, whatever came of it. */
  const run = async (action: Action, write: () => Promise<string>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusyAction(action);
    setFailure(null);
    try {
      settle(await withTimeout(write()));
    } catch (error) {
      setFailure({ text: failureCopy(action, error), fromSheet: action !== "reactivate" });
      onReload();
    }
    isRunning.current = false;
    setBusyAction(null);
  };

  return {
    busyAction,
    failure,
    sheet,
    openSheet: (subject: BranchSheet) => {
      setFailure(null);
      setSheet(({ opening }) => ({ isOpen: true, opening: opening + 1, subject }));
    },
    closeSheet,
    create: (name: string) =>
      run("create", async () => {
        const { branch } = await gymApi(businessId).branches.create({ name: name.trim() });
        return `${branch.name} created.`;
      }),
    rename: (branchId: string, name: string) =>
      run("rename", async () => {
        const { branch } = await gymApi(businessId).branches.rename({ branchId, name: name.trim() });
        return `Branch renamed to ${branch.name}.`;
      }),
    deactivate: ({ id: branchId, name }: ManagedBranch) =>
      run("deactivate", async () => {
        await gymApi(businessId).branches.deactivate({ branchId });
        return `${name} is deactivated. New work stops there; its history stays and you can reactivate it here.`;
      }),
    reactivate: ({ id: branchId, name }: ManagedBranch) =>
      run("reactivate", async () => {
        await gymApi(businessId).branches.reactivate({ branchId });
        return `${name} is active again and appears in the branch pickers.`;
      }),
    /** Fails with the server's error, which its form shows. */
    moveMembers: async (branchId: string, targetBranchId: string) => {
      const answer = await withTimeout(gymApi(businessId).branches.moveMembers({ branchId, targetBranchId }));
      const target = branches.find(({ id }) => id === answer.targetBranchId)?.name ?? "the target branch";
      settle(`Moved ${countedMembers(answer.moved)} to ${target}.`);
    },
  };
}

function failureCopy(action: Action, error: unknown): string {
  if (classifyWriteFailure(error) === "ambiguous") return ambiguousSaveCopy;
  return action === "deactivate" || action === "reactivate" ? branchDeactivationFailureCopy(error) : branchWriteRefusalCopy[branchWriteRefusal(error)];
}
