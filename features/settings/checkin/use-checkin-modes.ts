import { useState } from "react";
import { readStatus, type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import type { BranchCheckinSetting } from "@/features/settings/setting-reads";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
import { type CheckinMode, checkinFailureCopy, checkinSavedCopy } from "./checkin-rules";

export type CheckinModesProps = SettingsOwner & {
  branches: readonly BranchCheckinSetting[];
  /** Reads the branches again, also after somebody else changed one. */
  onSaved: () => void;
};

const refused = (error: unknown) => checkinFailureCopy(readStatus(error));

/** The modes as chosen but not saved yet, and the one save that may run at a time, for a branch or for all. */
export function useCheckinModes({ branches, onSaved, ...owner }: CheckinModesProps) {
  const { busy, status, run } = useSettingSave();
  const [drafts, setDrafts] = useState<Readonly<Record<string, CheckinMode>>>({});
  const [target, setTarget] = useState<string | null>(null);

  const modeOf = ({ branchId, mode }: BranchCheckinSetting) => drafts[branchId] ?? mode;
  const choose = (branchId: string, mode: CheckinMode) => setDrafts((held) => ({ ...held, [branchId]: mode }));

  const saveBranch = (branch: BranchCheckinSetting) =>
    run(async () => {
      const { branchId, currentChangeId } = branch;
      const mode = modeOf(branch);
      setTarget(branchId);
      const outcome = await saveSetting(owner, {
        command: "checkin-mode",
        entity: `${branchId}:${currentChangeId ?? ""}:${mode}`,
        prefix: "checkin-mode",
        build: (requestKey) => ({ branchId, mode, expectedChangeId: currentChangeId, requestKey }),
        send: (api, payload) => api.branchCheckinSettings.set(payload),
        refused,
      });
      if (outcome.kind === "saved" || outcome.conflict) onSaved();
      if (outcome.kind === "failed") return failed(outcome.message);
      setDrafts(({ [branchId]: _saved, ...others }) => others);
      return succeeded(checkinSavedCopy(outcome.answer.setting));
    });

  const saveAll = (mode: CheckinMode) =>
    run(async () => {
      setTarget("all");
      const outcome = await saveSetting(owner, {
        command: "checkin-apply-all",
        entity: `${mode}:${branches.map(({ branchId, currentChangeId }) => `${branchId}:${currentChangeId ?? ""}`).join("|")}`,
        prefix: "checkin-all",
        build: (requestKey) => ({
          mode,
          requestKey,
          branches: branches.map(({ branchId, currentChangeId }) => ({ branchId, expectedChangeId: currentChangeId })),
        }),
        send: (api, payload) => api.branchCheckinSettings.applyAll(payload),
        refused,
      });
      if (outcome.kind === "saved" || outcome.conflict) onSaved();
      if (outcome.kind === "failed") return failed(outcome.message);
      setDrafts({});
      return succeeded(`${outcome.answer.applied} branch setting(s) saved.`);
    });

  return { busy, status, savingId: busy ? target : null, modeOf, choose, saveBranch, saveAll };
}
