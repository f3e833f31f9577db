import type { ApiClient } from "@/api/staff-api";
import { readNow } from "@/data/saves/read-now";
import { writeFailureStatus } from "@/data/saves/write-attempts";
import { type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import { readSettings } from "@/features/settings/setting-reads";
import { failed, useSettingSave } from "@/features/settings/use-setting-save";
import {
  businessTimezoneFailureCopy,
  gymRenameSavedCopy,
  gymTimezoneSavedCopy,
  profileOvertakenCopy,
  profileWriteAttemptEntity,
  settingsWriteFailureCopy,
} from "./profile-rules";

export type ProfileFormProps = SettingsOwner & {
  /** The value in force. */
  current: string;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
  /** Somebody else has changed the value: the profile is to be read again. */
  onOvertaken: () => void;
};

type ProfileWrite = {
  field: "name" | "timezone";
  command: string;
  /** Ends with the sentence of the success. */
  send: (api: ApiClient["businessProfile"], value: string, requestKey: string) => Promise<string>;
  refused: (error: unknown) => string;
};

const RENAME: ProfileWrite = {
  field: "name",
  command: "gym-rename",
  send: async (api, name, requestKey) => gymRenameSavedCopy(await api.updateName({ name, requestKey })),
  refused: settingsWriteFailureCopy,
};

const TIMEZONE_CHANGE: ProfileWrite = {
  field: "timezone",
  command: "gym-timezone",
  send: async (api, timezone, requestKey) => gymTimezoneSavedCopy(await api.updateTimezone({ timezone, confirmDayBoundaryShift: true, requestKey })),
  refused: (error) => businessTimezoneFailureCopy(writeFailureStatus(error)) ?? settingsWriteFailureCopy(error),
};

export const useRename = (form: ProfileFormProps) => useProfileSave(form, RENAME);
export const useTimezoneChange = (form: ProfileFormProps) => useProfileSave(form, TIMEZONE_CHANGE);

/** The server takes no version here, so that a value which somebody else has set is looked for right before the save. */
function useProfileSave({ current, onBusyChange, onSaved, onOvertaken, ...owner }: ProfileFormProps, { field, command, send, refused }: ProfileWrite) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const save = (next: string) =>
    run(async () => {
      const inForce = (await readNow(() => readSettings.profile(owner.businessId)))?.[field] ?? current;
      if (inForce !== current && inForce !== next) {
        onOvertaken();
        return failed(profileOvertakenCopy(field, inForce));
      }
      const outcome = await saveSetting(owner, {
        command,
        entity: profileWriteAttemptEntity({ command, current, next }),
        prefix: command,
        build: (requestKey) => ({ value: next, requestKey }),
        send: (api, { value, requestKey }) => send(api.businessProfile, value, requestKey),
        refused,
      });
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved(outcome.answer);
      return null;
    });
  return { busy, status, save };
}
