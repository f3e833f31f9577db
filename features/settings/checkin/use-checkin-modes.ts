/*
 * Keeps the unsaved check-in modes by branch and saves them, for one branch or for all. A choice
 * becomes a draft together with the change id in force at that moment, and saving sends that id as
 * the expected one. A refusal takes the id off the draft, so the next save goes against whatever
 * is in force by then. A successful save drops the draft and amends the held settings, and the
 * panel shows the mode in force again.
 */
import { useState } from "react";
import { readFailure } from "@/api/read-failure";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { BranchCheckinSetting, PanelOwner } from "@/features/settings/setting-reads";
import { type CheckinMode, checkinFailureCopy, checkinSavedCopy } from "./checkin-rules";

export type CheckinModesProps = PanelOwner<"checkin"> & { branches: readonly BranchCheckinSetting[] };

/**
 * A mode as chosen, and the change that was in force then: a colleague's later one is told before it is replaced. Once it was told,
 * the choice stands against whatever is in force.
 */
type Draft = { mode: CheckinMode; since?: string | null };

/** The modes as chosen but not saved yet, and the one save that may run at a time, for a branch or for all. */
export function useCheckinModes({ branches, amend, ...owner }: CheckinModesProps) {
  const [drafts, setDrafts] = useState<Readonly<Record<string, Draft>>>({});
  const { busy, subject, status, run } = useToldSave({ title: "Branch check-in", facts: branches, draft: drafts });

  // A branch without a draft follows its setting, so reloaded values show through wherever nothing
  // was chosen.
  const modeOf = ({ branchId, mode }: BranchCheckinSetting) => drafts[branchId]?.mode ?? mode;
  const choose = ({ branchId, currentChangeId }: BranchCheckinSetting, mode: CheckinMode) =>
    setDrafts((held) => ({ ...held, [branchId]: { mode, since: currentChangeId } }));

  const saveBranch = ({ branchId, branchName, currentChangeId }: BranchCheckinSetting) => {
    const draft = drafts[branchId];
    if (!draft) return;
    // Chosen at "c1" and overtaken by "c2", the first save still expects "c1". After a refusal
    // since is undefined and the current id takes its place; a null is kept, as a default replaces
    // undefined alone.
    const { mode, since = currentChangeId } = draft;
    // The entity changes with the branch, the expected change or the mode. A null change id leaves
    // its part empty, as in "b1::automatic".
    const work = () =>
      sendAttempt({
        ...owner,
        command: "checkin-mode",
        entity: `${branchId}:${since ?? ""}:${mode}`,
        build: (requestKey) => ({ branchId, mode, expectedChangeId: since, requestKey }),
        send: (api, payload) => api.branchCheckinSettings.set(payload),
        saved: () => {
          // Drops this branch's draft alone, so choices waiting on other branches survive.
          setDrafts(({ [branchId]: _saved, ...others }) => others);
          return checkinSavedCopy({ branchName, mode });
        },
        refused: (error) => {
          setDrafts((held) => ({ ...held, [branchId]: { mode } }));
          return refusedCopy(error);
        },
        amend: ({ setting }) => amend((held) => ({ ...held, branches: held.branches.map((branch) => (branch.branchId === branchId ? setting : branch)) })),
        // The mode by itself proves nothing, as a colleague may have set the same one; the change
        // id must have moved on as well.
        isThere: (newest: CheckinModesProps["branches"]) =>
          newest.some((branch) => branch.branchId === branchId && branch.mode === mode && branch.currentChangeId !== since),
      });
    run(work, { subject: branchId, about: branchName });
  };

  const saveAll = (mode: CheckinMode) =>
    run(() => {
      // The ids as they were before this save. An id outside this set later shows that something
      // was changed since.
      const changeIds = new Set(branches.map(({ currentChangeId }) => currentChangeId));
      return sendAttempt({
        ...owner,
        command: "checkin-apply-all",
        entity: `${mode}:${branches.map(({ branchId, currentChangeId }) => `${branchId}:${currentChangeId ?? ""}`).join("|")}`,
        prefix: "checkin-all",
        build: (requestKey) => ({
          mode,
          requestKey,
          branches: branches.map(({ branchId, currentChangeId }) => ({ branchId, expectedChangeId: currentChangeId })),
        }),
        send: (api, payload) => api.branchCheckinSettings.applyAll(payload),
        saved: (answer) => {
          // One mode now holds for all branches, so drafts with another mode go too.
          setDrafts({});
          return `${answer?.applied ?? branches.length} branch setting(s) saved.`;
        },
        refused: refusedCopy,
        amend: (answer) => amend((held) => ({ ...held, branches: answer.branches })),
        // They may all have had that mode before.
        isThere: (newest: CheckinModesProps["branches"]) =>
          newest.every((branch) => branch.mode === mode) && newest.some(({ currentChangeId }) => !changeIds.has(currentChangeId)),
      });
    });

  return { busy, status, savingId: busy ? subject : null, modeOf, choose, saveBranch, saveAll };
}

const refusedCopy = (error: unknown) => checkinFailureCopy(readFailure(error).kind);
