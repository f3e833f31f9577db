/*
 * Saves the gym's name or timezone through one hook, with a small table for what differs between
 * the two. A save first reads the value in force, stops if somebody else has changed it, and only
 * then sends a keyed attempt. The answer is brought into one common shape, so that messages and
 * the held profile are handled alike for both fields.
 */
import { useState } from "react";
import { readFailure } from "@/api/read-failure";
import { noteChange } from "@/api/saves";
import type { ApiClient } from "@/api/staff-api";
import { readNow } from "@/data/saves/read-now";
import { failed, sendAttempt } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { type BusinessProfile, type PanelOwner, readSettings } from "@/features/settings/setting-reads";
import { NoAnswerError } from "@/platform/network/no-answer";
import {
  businessTimezoneFailureCopy,
  gymRenameSavedCopy,
  gymTimezoneSavedCopy,
  profileOvertakenCopy,
  profileWriteAttemptEntity,
  settingsWriteFailureCopy,
} from "./profile-rules";

export type ProfileFormProps = PanelOwner<"profile"> & {
  /** As read last. */
  profile: BusinessProfile;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

/**
 * What both calls are reduced to: the value as the server returned it, and whether it marked the
 * write as a replay.
 */
type Saved = { value: string; replayed: boolean };

/**
 * `field` is the key in the profile that is read, compared and amended; `send` and `saved`
 * translate between that one value and the call's own field names.
 */
type ProfileWrite = {
  title: string;
  field: "name" | "timezone";
  command: string;
  send: (api: ApiClient["businessProfile"], value: string, requestKey: string) => Promise<Saved>;
  saved: (answer: Saved) => string;
  refused: (error: unknown) => string;
};

const RENAME: ProfileWrite = {
  title: "Rename gym",
  field: "name",
  command: "gym-rename",
  send: async (api, value, requestKey) => {
    const { name, replayed } = await api.updateName({ name: value, requestKey });
    return { value: name, replayed };
  },
  saved: ({ value, replayed }) => gymRenameSavedCopy({ name: value, replayed }),
  refused: settingsWriteFailureCopy,
};

const TIMEZONE_CHANGE: ProfileWrite = {
  title: "Change timezone",
  field: "timezone",
  command: "gym-timezone",
  send: async (api, value, requestKey) => {
    // The confirmation is a constant, so this must be reached only after the person has ticked the
    // box in the form.
    const { timezone, replayed } = await api.updateTimezone({ timezone: value, confirmDayBoundaryShift: true, requestKey });
    return { value: timezone, replayed };
  },
  saved: ({ value, replayed }) => gymTimezoneSavedCopy({ timezone: value, replayed }),
  // The timezone's own sentence comes first; null leads on to the general ones, as with an ended
  // session.
  refused: (error) => businessTimezoneFailureCopy(readFailure(error).kind) ?? settingsWriteFailureCopy(error),
};

export const useRename = (form: ProfileFormProps) => useProfileSave(form, RENAME);
export const useTimezoneChange = (form: ProfileFormProps) => useProfileSave(form, TIMEZONE_CHANGE);

/** The server takes no version here, so that a value which somebody else has set is looked for right before the save. */
function useProfileSave({ profile, amend, onBusyChange, onSaved, ...owner }: ProfileFormProps, { title, field, command, send, saved, refused }: ProfileWrite) {
  // Taken from the profile at mount only. A profile that is read again later does not overwrite
  // what is being typed.
  const [text, setText] = useState(profile[field]);
  /** The value in force as far as the person at the form has been told. */
  const [current, setCurrent] = useState(profile[field]);
  const { busy, status, run } = useToldSave({ title, facts: profile, draft: text, typed: text, onBusyChange, onSaved });
  const save = (next: string) =>
    run(async () => {
      // Reads afresh from the server, as the profile in the props may be old by now. Null is taken
      // to mean that the value could not be learned.
      const inForce = await readNow(async () => (await readSettings.profile(owner.businessId))[field], current);
      // Without knowing the value in force nothing is sent, and the failure is worded like any
      // other missing answer.
      if (inForce === null) return failed(refused(new NoAnswerError("The value in force could not be read")));
      // With A known and B typed, finding C stops the save. Finding B does not, as there is no
      // foreign value to lose.
      if (inForce !== current && inForce !== next) {
        // The person is about to be told of this value, so the next save compares with it: if C is
        // still in force, it passes and replaces C.
        setCurrent(inForce);
        noteChange();
        return failed(profileOvertakenCopy(field, inForce));
      }
      return sendAttempt({
        ...owner,
        command,
        entity: profileWriteAttemptEntity({ command, current, next }),
        setting: "",
        build: (requestKey) => ({ value: next, requestKey }),
        send: (api, { value, requestKey }) => send(api.businessProfile, value, requestKey),
        // Where there is no answer to quote, the sentence is made from the value that was sent, as
        // a fresh save.
        saved: (answer) => saved(answer ?? { value: next, replayed: false }),
        refused,
        // Puts in the value the server returned, and leaves the other profile fields as held.
        amend: ({ value }) => amend((held) => ({ ...held, [field]: value })),
        isThere: (newest: BusinessProfile) => newest[field] === next,
      });
    });
  // `current` goes out as well, so that the forms' checks follow the value the person was told of
  // last.
  return { text, setText, current, busy, status, save };
}
