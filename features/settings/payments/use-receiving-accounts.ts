import { useState } from "react";
import { readStatus, type SettingsOwner, saveSetting } from "@/features/settings/save-setting";
import type { ReceivingAccount } from "@/features/settings/setting-reads";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
import { type ReceivingAccountPayload, receivingAccountFailureCopy } from "./receiving-account-rules";

const PREFIX = "receiving-account";
const refused = (error: unknown) => receivingAccountFailureCopy(readStatus(error));

/** What can be done from the list. `deactivatingId` names the account whose row is waiting. */
export function useDeactivation({ onChanged, ...owner }: SettingsOwner & { onChanged: () => void }) {
  const { busy, status, run, say, clear } = useSettingSave();
  const [subject, setSubject] = useState<string | null>(null);
  const deactivate = ({ id, version, label }: ReceivingAccount) =>
    run(async () => {
      setSubject(id);
      const outcome = await saveSetting(owner, {
        command: "receiving-account-deactivate",
        entity: `${id}:${version}`,
        prefix: PREFIX,
        build: (requestKey) => ({ id, expectedVersion: version, active: false, reason: "Deactivated from the staff app", requestKey }),
        send: (api, payload) => api.receivingAccounts.update(payload),
        refused,
      });
      if (outcome.kind === "saved" || outcome.conflict) onChanged();
      if (outcome.kind === "failed") return failed(outcome.message);
      return succeeded(`${label} deactivated.`);
    });
  return { busy, status, say, clear, deactivate, deactivatingId: busy ? subject : null };
}

type AccountSaveProps = SettingsOwner & {
  /** Null for a new one. */
  current: ReceivingAccount | null;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

export function useReceivingAccountSave({ current, onBusyChange, onSaved, ...owner }: AccountSaveProps) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const save = (fields: ReceivingAccountPayload, active: boolean) =>
    run(async () => {
      const outcome = current
        ? await saveSetting(owner, {
            command: "receiving-account-update",
            entity: `${current.id}:${current.version}:${JSON.stringify({ ...fields, active })}`,
            prefix: PREFIX,
            build: (requestKey) => ({ id: current.id, expectedVersion: current.version, ...fields, active, requestKey }),
            send: (api, payload) => api.receivingAccounts.update(payload),
            refused,
          })
        : await saveSetting(owner, {
            command: "receiving-account-create",
            entity: JSON.stringify(fields),
            prefix: PREFIX,
            build: (requestKey) => ({ ...fields, requestKey }),
            send: (api, payload) => api.receivingAccounts.create(payload),
            refused,
          });
      if (outcome.kind === "failed") return failed(outcome.message);
      onSaved(current ? "Receiving account saved." : "Receiving account added.");
      return null;
    });
  return { busy, status, save };
}
