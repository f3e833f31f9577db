import { useState } from "react";
import { readStatus, type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import type { MemberTrialSettings } from "@/features/settings/setting-reads";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
import { trialFailureCopy, trialSettingAttemptEntity, trialSettingSavedCopy } from "./checkin-rules";

export type TrialsPanelProps = SettingsOwner & {
  settings: MemberTrialSettings;
  /** Reads the setting again. */
  onSaved: () => void;
};

/** The switch as the user left it, which a reload does not touch. */
export function useTrialSetting({ settings: { memberTrialsEnabled, version }, onSaved, ...owner }: TrialsPanelProps) {
  const { busy, status, run } = useSettingSave();
  const [enabled, setEnabled] = useState(memberTrialsEnabled);
  const save = () =>
    run(async () => {
      const outcome = await saveSetting(owner, {
        command: "member-trials",
        entity: trialSettingAttemptEntity({ enabled, version }),
        prefix: "member-trials",
        build: (requestKey) => ({ enabled, requestKey }),
        send: (api, payload) => api.memberTrialSettings.set(payload),
        refused: (error) => trialFailureCopy(readStatus(error)),
      });
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved();
      return succeeded(trialSettingSavedCopy(outcome.answer));
    });
  return { busy, status, enabled, toggle: () => setEnabled(!enabled), hasChanged: enabled !== memberTrialsEnabled, save };
}
