import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
import { validateRenewalDaysBefore, whatsappFailureCopy, whatsappSettingsSavedCopy } from "@/features/members/messages/whatsapp-copy";
import { readStatus } from "@/features/settings/save-setting";
import type { ReminderSettings } from "@/features/settings/setting-reads";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { hasReminderChange, type ReminderDraft, whatsappUnclearCopy } from "./reminder-rules";

export type WhatsappPanelProps = {
  businessId: string;
  settings: ReminderSettings;
  /** Reads the settings again. */
  onSaved: () => void;
};

/** All three values are saved together, without a request key: saving again simply sends them again. */
export function useReminderSettings({ businessId, settings, onSaved }: WhatsappPanelProps) {
  const { busy, status, run, say } = useSettingSave();
  const [draft, setDraft] = useState<ReminderDraft>(() => ({
    enabled: settings.enabled,
    days: String(settings.renewalDaysBefore),
    paymentReminders: settings.paymentReminders,
  }));
  const save = () => {
    const check = validateRenewalDaysBefore(draft.days);
    if (!check.ok) return say(failed(check.error));
    const { enabled, paymentReminders } = draft;
    run(async () => {
      try {
        const answer = await withTimeout(
          (async () => gymApi(businessId).whatsappReminders.updateSettings({ enabled, renewalDaysBefore: check.days, paymentReminders }))(),
        );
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
