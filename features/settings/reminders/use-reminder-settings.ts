import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import { noteChange } from "@/api/saves";
import { hasValues } from "@/data/saves/has-values";
import { readNow } from "@/data/saves/read-now";
import { failed, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { validateRenewalDaysBefore, whatsappFailureCopy, whatsappSettingsSavedCopy } from "@/features/members/messages/whatsapp-copy";
import { type PanelOwner, type ReminderSettings, readSettings } from "@/features/settings/setting-reads";
import { useAsync } from "@/ui/loading/use-async";
import { editsOf, hasReminderChange, type ReminderDraft, reminderDraftFrom, whatsappUnclearCopy } from "./reminder-rules";

export type ReminderSettingsProps = Omit<PanelOwner<"reminders">, "accountId"> & { businessId: string; settings: ReminderSettings };

/**
 * All three values are saved together, without a request key: saving again simply sends them again. Nor do they carry a version:
 * what somebody else has changed is read right before the save and goes out as it is.
 */
export function useReminderSettings({ businessId, settings, amend }: ReminderSettingsProps) {
  const [edits, setEdits] = useState<Partial<ReminderDraft>>({});
  /** The number of days that was in force when another one was typed, or that was told since. */
  const [daysBefore, setDaysBefore] = useState(settings.renewalDaysBefore);
  if (edits.days === undefined && daysBefore !== settings.renewalDaysBefore) setDaysBefore(settings.renewalDaysBefore);
  const draft = { ...reminderDraftFrom(settings), ...edits };
  const { busy, status, run } = useToldSave({
    title: "WhatsApp reminders",
    facts: settings,
    draft: edits,
    typed: edits.days === undefined ? "" : `Days before expiry: ${edits.days}`,
  });
  const save = () =>
    run(async () => {
      const check = validateRenewalDaysBefore(draft.days);
      if (!check.ok) return failed(check.error);
      const latest = await readNow(() => readSettings.reminders(businessId), settings);
      if (!latest) return failed(whatsappFailureCopy("no-answer"));
      const { enabled, days, paymentReminders } = { ...reminderDraftFrom(latest), ...edits };
      const values = { enabled, renewalDaysBefore: Number(days), paymentReminders };
      // Both have set another number of days. A switch has only one other state.
      if (edits.days !== undefined && latest.renewalDaysBefore !== daysBefore && latest.renewalDaysBefore !== values.renewalDaysBefore) {
        setDaysBefore(latest.renewalDaysBefore);
        noteChange();
        return failed(whatsappFailureCopy("conflict"));
      }
      return sendUnkeyed(async () => gymApi(businessId).whatsappReminders.updateSettings(values), {
        saved: (answer) => {
          setEdits({});
          return whatsappSettingsSavedCopy(answer ?? values);
        },
        refused: (error) => whatsappFailureCopy(readFailure(error).kind),
        unclear: () => whatsappUnclearCopy,
        amend: (answer) => amend((held) => ({ ...held, ...answer })),
        isThere: (newest: ReminderSettings) => hasValues(newest, values),
      });
    });
  return {
    busy,
    status,
    draft,
    change: (fields: Partial<ReminderDraft>) => setEdits(editsOf({ ...draft, ...fields }, settings)),
    hasChanged: hasReminderChange(draft, settings),
    save,
  };
}

const RECENT = 25;

/** Read once, and nothing where they could not be. */
export function useRecentReminders(businessId: string) {
  return useAsync(async () => (await gymApi(businessId).whatsappReminders.listReminders({ limit: RECENT })).reminders, [businessId]);
}
