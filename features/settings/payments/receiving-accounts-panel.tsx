import { useSaveSheet } from "@/features/frame/save-sheet";
import type { SettingsOwner } from "@/features/settings/save-setting";
import type { ReceivingAccount } from "@/features/settings/setting-reads";
import { SettingRow } from "@/features/settings/setting-row";
import { succeeded } from "@/features/settings/use-setting-save";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { InlineAction } from "@/ui/forms/inline-action";
import { ThemedText } from "@/ui/text/themed-text";
import { type Branch, ReceivingAccountForm } from "./receiving-account-form";
import { receivingAccountKindLabels, receivingAccountScope } from "./receiving-account-rules";
import { useDeactivation } from "./use-receiving-accounts";

type ReceivingAccountsPanelProps = SettingsOwner & {
  accounts: readonly ReceivingAccount[];
  branches: readonly Branch[];
  /** Reads accounts and branches again. */
  onChanged: () => void;
};

export function ReceivingAccountsPanel({ accounts, branches, onChanged, ...owner }: ReceivingAccountsPanelProps) {
  const { busy, status, say, clear, deactivate, deactivatingId } = useDeactivation({ onChanged, ...owner });
  const { open, setOpen, busy: saving, onBusyChange, close } = useSaveSheet<ReceivingAccount | "new">(onChanged);
  const openSheet = (subject: ReceivingAccount | "new") => {
    clear();
    setOpen(subject);
  };
  const form = (current: ReceivingAccount | null) => (
    <ReceivingAccountForm
      {...owner}
      branches={branches}
      current={current}
      onBusyChange={onBusyChange}
      onSaved={(message) => {
        close();
        say(succeeded(message));
      }}
    />
  );
  return (
    <Panel title="Receiving accounts" info="The gym’s own bank accounts, UPI IDs and cash drawers. This register changes no invoice or receipt.">
      {accounts.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No receiving account yet.
        </ThemedText>
      ) : (
        accounts.map((account) => (
          <SettingRow
            key={account.id}
            title={account.label}
            detail={`${receivingAccountKindLabels[account.kind]} · ${receivingAccountScope(account.branchId, branches)}`}
            pill={<Pill label={account.active ? "Active" : "Inactive"} tone={account.active ? "success" : "neutral"} />}
            actions={
              account.editable ? (
                <>
                  <InlineAction label="Edit" spokenLabel={`Edit ${account.label}`} disabled={busy} onPress={() => openSheet(account)} />
                  {account.active ? (
                    <InlineAction
                      label={deactivatingId === account.id ? "Deactivating…" : "Deactivate"}
                      spokenLabel={`Deactivate ${account.label}`}
                      tone="danger"
                      disabled={busy}
                      onPress={() => deactivate(account)}
                    />
                  ) : null}
                </>
              ) : null
            }
          />
        ))
      )}
      <ActionButton label="Add receiving account" variant="quiet" disabled={busy} onPress={() => openSheet("new")} />
      <StatusLine {...status} />
      <FormSheet visible={open === "new"} title="New receiving account" busy={saving} onClose={close}>
        {open === "new" ? form(null) : null}
      </FormSheet>
      <FormSheet visible={open !== null && open !== "new"} title="Receiving account" busy={saving} onClose={close}>
        {open !== null && open !== "new" ? form(open) : null}
      </FormSheet>
    </Panel>
  );
}
