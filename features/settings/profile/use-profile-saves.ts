import { writeFailureStatus } from "@/data/saves/write-attempts";
import { type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import { failed, useSettingSave } from "@/features/settings/use-setting-save";
import { businessTimezoneFailureCopy, gymRenameSavedCopy, gymTimezoneSavedCopy, profileWriteAttemptEntity, settingsWriteFailureCopy } from "./profile-rules";

export type ProfileFormProps = SettingsOwner & {
  /** The value in force. */
  current: string;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

export function useRename({ current, onBusyChange, onSaved, ...owner }: ProfileFormProps) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const rename = (name: string) =>
    run(async () => {
      const command = "gym-rename";
      const outcome = await saveSetting(owner, {
        command,
        entity: profileWriteAttemptEntity({ command, current, next: name }),
        prefix: command,
        build: (requestKey) => ({ name, requestKey }),
        send: (api, payload) => api.businessProfile.updateName(payload),
        refused: settingsWriteFailureCopy,
      });
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved(gymRenameSavedCopy(outcome.answer));
      return null;
    });
  return { busy, status, rename };
}

export function useTimezoneChange({ current, onBusyChange, onSaved, ...owner }: ProfileFormProps) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const changeTimezone = (timezone: string) =>
    run(async () => {
      const command = "gym-timezone";
      const outcome = await saveSetting(owner, {
        command,
        entity: profileWriteAttemptEntity({ command, current, next: timezone }),
        prefix: command,
        build: (requestKey) => ({ timezone, confirmDayBoundaryShift: true as const, requestKey }),
        send: (api, payload) => api.businessProfile.updateTimezone(payload),
        refused: (error) => businessTimezoneFailureCopy(writeFailureStatus(error)) ?? settingsWriteFailureCopy(error),
      });
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved(gymTimezoneSavedCopy(outcome.answer));
      return null;
    });
  return { busy, status, changeTimezone };
}
