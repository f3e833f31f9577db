import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { type SaveEnding, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { useInFront } from "@/platform/page/in-front";
import { useLatest } from "@/ui/loading/latest";
import { branchDeactivationFailureCopy, branchWriteRefusal, branchWriteRefusalCopy, type ManagedBranch } from "./branch-rules";

export type BranchWritesProps = {
  /** As read last. */
  branches: readonly ManagedBranch[];
  /** Takes a branch as a write has left it. */
  onAnswer: (branch: ManagedBranch) => void;
  businessId: string;
  /** After a write that succeeded, with what to say about it. */
  onChanged: (text: string) => void;
};

export type BranchSheet = { kind: "add" } | { kind: "rename" | "move" | "deactivate"; branch: ManagedBranch };
export type BranchWrites = ReturnType<typeof useBranchWrites>;
type Action = "create" | "rename" | "deactivate" | "reactivate";
type Branches = readonly ManagedBranch[];
type Answer = { branch: ManagedBranch };
type BranchApi = ReturnType<typeof gymApi>["branches"];

const TITLES: Record<Action, string> = {
  create: "Add a branch",
  rename: "Rename branch",
  deactivate: "Deactivate branch",
  reactivate: "Reactivate branch",
};

/**
 * One write at a time, and one sheet. Moving members runs beside that guard, so that its sheet can be closed meanwhile; every
 * success closes whatever sheet is open by then.
 */
export function useBranchWrites({ branches, businessId, onAnswer, onChanged }: BranchWritesProps) {
  // A closed sheet keeps its subject while it slides away. Each opening begins with an empty form.
  const [sheet, setSheet] = useState<{ isOpen: boolean; opening: number; subject: BranchSheet }>({ isOpen: false, opening: 0, subject: { kind: "add" } });
  const closeSheet = () => setSheet((held) => ({ ...held, isOpen: false }));
  const settle = (text: string) => {
    closeSheet();
    clear();
    onChanged(text);
  };
  const { busy, status, run, clear } = useToldSave<Branches>({ title: "Branches", facts: branches, onSaved: settle });
  const [action, setAction] = useState<Action>("create");
  // Elsewhere the owner may do what a refusal asks for.
  const refusal = useLatest(status?.kind);
  useInFront(() => () => refusal.current && clear());

  const write = (name: Action, about: string, send: (api: BranchApi) => Promise<Answer>, ending: Pick<SaveEnding<Answer, Branches>, "saved" | "isThere">) => {
    const isNaming = name === "create" || name === "rename";
    const refused = (error: unknown) => (isNaming ? branchWriteRefusalCopy[branchWriteRefusal(error)] : branchDeactivationFailureCopy(error));
    // The list has a place of its own for a new one. What is said of it may stand out of view, and doesn't make up for its row.
    const amend = name === "create" ? undefined : ({ branch }: Answer) => onAnswer(branch);
    const work = () => {
      setAction(name);
      return sendUnkeyed(async () => send(gymApi(businessId).branches), { ...ending, refused, amend });
    };
    // The name of a branch that was made without an answer is taken.
    const look = async () => (await gymApi(businessId).branches.manage()).branches;
    run(work, { subject: `${name}:${about}`, title: TITLES[name], about, ...(name === "create" && { look }) });
  };

  return {
    busyAction: busy ? action : null,
    failure: status?.message,
    /** A sheet announces its failure itself; what it leaves behind is only there to be read. */
    isFromSheet: action !== "reactivate",
    forgetFailure: clear,
    settle,
    sheet,
    openSheet: (subject: BranchSheet) => {
      clear();
      setSheet(({ opening }) => ({ isOpen: true, opening: opening + 1, subject }));
    },
    closeSheet,
    create: (typed: string) => {
      const name = typed.trim();
      write("create", name, (api) => api.create({ name }), {
        saved: (answer) => `${answer?.branch.name ?? name} created.`,
        isThere: (newest) => newest.filter((branch) => branch.name === name).length,
      });
    },
    rename: (branchId: string, typed: string) => {
      const name = typed.trim();
      write("rename", name, (api) => api.rename({ branchId, name }), {
        saved: (answer) => `Branch renamed to ${answer?.branch.name ?? name}.`,
        isThere: (newest) => newest.some((branch) => branch.id === branchId && branch.name === name),
      });
    },
    deactivate: ({ id: branchId, name }: ManagedBranch) =>
      write("deactivate", name, (api) => api.deactivate({ branchId }), {
        saved: () => `${name} is deactivated. New work stops there; its history stays and you can reactivate it here.`,
        isThere: (newest) => newest.some(({ id, status: state }) => id === branchId && state === "deactivated"),
      }),
    reactivate: ({ id: branchId, name }: ManagedBranch) =>
      write("reactivate", name, (api) => api.reactivate({ branchId }), {
        saved: () => `${name} is active again and appears in the branch pickers.`,
        isThere: (newest) => newest.some(({ id, status: state }) => id === branchId && state === "active"),
      }),
  };
}
