import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readNow } from "@/data/saves/read-now";
import { classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
import { validateRenewalDaysBefore, whatsappFailureCopy, whatsappSettingsSavedCopy } from "@/features/members/messages/whatsapp-copy";
import { readStatus } from "@/features/settings/save-setting";
import { type ReminderSettings, readSettings } from "@/features/settings/setting-reads";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { hasReminderChange, type ReminderDraft, rebaseReminderDraft, reminderDraftFrom, whatsappUnclearCopy } from "./reminder-rules";

export type WhatsappPanelProps = {
  businessId: string;
  settings: ReminderSettings;
  /** Reads the settings again. */
  onSaved: () => void;
};

/**
 * All three values are saved together, without a request key: saving again simply sends them again. Nor do they carry a version:
 * what somebody else has changed is read right before the save and goes out as it is.
 */
export function useReminderSettings({ businessId, settings, onSaved }: WhatsappPanelProps) {
  const { busy, status, run, say } = useSettingSave();
  const [loaded, setLoaded] = useState(settings);
  const [draft, setDraft] = useState(() => reminderDraftFrom(settings));
  if (settings !== loaded) {
    setLoaded(settings);
    setDraft(rebaseReminderDraft(draft, loaded, settings));
  }
  const save = () => {
    const check = validateRenewalDaysBefore(draft.days);
    if (!check.ok) return say(failed(check.error));
    run(async () => {
      const latest = (await readNow(() => readSettings.reminders(businessId))) ?? settings;
      const { enabled, days, paymentReminders } = rebaseReminderDraft(draft, settings, latest);
      const values = { enabled, renewalDaysBefore: Number(days), paymentReminders };
      // Both have set another number of days. A switch has only one other state.
      if (latest.renewalDaysBefore !== settings.renewalDaysBefore && latest.renewalDaysBefore !== values.renewalDaysBefore) {
        onSaved();
        return failed(whatsappFailureCopy(409));
      }
      try {
        const answer = await withTimeout((async () => gymApi(businessId).whatsappReminders.updateSettings(values))());
        onSaved();
        return succeeded(whatsappSettingsSavedCopy(answer));
      } catch (error) {
        return failed(classifyWriteFailure(error) === "ambiguous" ? whatsappUnclearCopy : whatsappFailureCopy(readStatus(error)));
      }
    });
  };
  return {
    busy,
    status,
    draft,
    change: (fields: Partial<ReminderDraft>) => setDraft((held) => ({ ...held, ...fields })),
    hasChanged: hasReminderChange(draft, settings),
    save,
  };
}

const RECENT = 25;

export function useRecentReminders(businessId: string) {
  return useOnlineQuery(async () => (await gymApi(businessId).whatsappReminders.listReminders({ limit: RECENT })).reminders, [businessId]);
}
