/*
 * Holds the wanted state of the member trials switch and saves it. Until somebody touches the
 * switch, it follows the setting in force. A successful save amends the setting and its version,
 * after which the choice matches and is dropped.
 */
import { useState } from "react";
import { readFailure } from "@/api/read-failure";
import { sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { MemberTrialSettings, PanelOwner } from "@/features/settings/setting-reads";
import { trialFailureCopy, trialSettingAttemptEntity, trialSettingSavedCopy } from "./checkin-rules";

export type TrialsPanelProps = PanelOwner<"trials"> & { settings: MemberTrialSettings };

export function useTrialSetting({ settings, amend, ...owner }: TrialsPanelProps) {
  const { memberTrialsEnabled, version } = settings;
  /** Null while nobody has touched the switch: it then follows what is in force. */
  const [wanted, setWanted] = useState<boolean | null>(null);
  // React allows a component to set its own state while rendering and renders it again at once.
  // This cannot loop, because null never equals a boolean. Dropping the choice lets the switch
  // follow later changes made elsewhere.
  if (wanted === memberTrialsEnabled) setWanted(null);
  const enabled = wanted ?? memberTrialsEnabled;
  const { busy, status, run } = useToldSave({ title: "Member free trials", facts: settings, draft: enabled });
  const save = () =>
    run(() =>
      sendAttempt({
        ...owner,
        command: "member-trials",
        entity: trialSettingAttemptEntity({ enabled, version }),
        build: (requestKey) => ({ enabled, requestKey }),
        send: (api, payload) => api.memberTrialSettings.set(payload),
        saved: () => trialSettingSavedCopy({ enabled }),
        refused: (error) => trialFailureCopy(readFailure(error).kind),
        amend: (answer) => amend((held) => ({ ...held, memberTrialsEnabled: answer.enabled, version: answer.version })),
        isThere: (newest: MemberTrialSettings) => newest.memberTrialsEnabled === enabled,
      }),
    );
  return { busy, status, enabled, toggle: () => setWanted(!enabled), hasChanged: enabled !== memberTrialsEnabled, save };
}
