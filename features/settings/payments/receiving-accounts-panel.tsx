/*
 * Shows the register of receiving accounts with its actions, and opens the sheets for adding and
 * editing. Deactivating runs from the row through `useDeactivation`, whose status line also
 * reports what the form saved. One state value says which sheet is open; a second one, set by the
 * form, tells the sheets that a save is under way. Starting an action is blocked while the hook is
 * busy.
 */
import { useState } from "react";
import type { ReceivingAccount } from "@/features/settings/setting-reads";
import { SettingRow } from "@/features/settings/setting-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { FormSheet } from "@/ui/forms/form-sheet";
import { InlineAction } from "@/ui/forms/inline-action";
import { ThemedText } from "@/ui/text/themed-text";
import { type Branch, ReceivingAccountForm } from "./receiving-account-form";
import { receivingAccountKindLabels, receivingAccountScope } from "./receiving-account-rules";
import { type AccountsProps, useDeactivation } from "./use-receiving-accounts";

type ReceivingAccountsPanelProps = AccountsProps & { branches: readonly Branch[] };

/**
 * `owner` gathers the props that this panel merely hands on; the hook and the form both get them,
 * with `accounts` added back.
 */
export function ReceivingAccountsPanel({ accounts, branches, ...owner }: ReceivingAccountsPanelProps) {
  const { busy, status, say, clear, deactivate, deactivatingId } = useDeactivation({ accounts, ...owner });
  // A single value for both sheets, so they cannot be open together: "new" for adding, an account
  // for editing, null for neither.
  const [open, setOpen] = useState<ReceivingAccount | "new" | null>(null);
  const [saving, setSaving] = useState(false);
  const close = () => setOpen(null);
  // Clears the last outcome first, so that an old message does not stand on the panel beside a new
  // edit.
  const openSheet = (subject: ReceivingAccount | "new") => {
    clear();
    setOpen(subject);
  };
  // For an edit, `current` is the account as it was when the sheet opened, while `accounts` is the
  // list of the latest render.
  const form = (current: ReceivingAccount | null) => (
    <ReceivingAccountForm
      {...owner}
      accounts={accounts}
      branches={branches}
      current={current}
      onBusyChange={setSaving}
      onSaved={(message) => {
        // The form goes away with its sheet, so the message is handed to the panel's own line,
        // where it stays readable.
        close();
        say(message);
      }}
    />
  );
  // Each sheet holds a form just while it is open. Closing unmounts the form and drops its draft,
  // and the next opening starts from the account then chosen. Rows that are not editable show no
  // actions, and an inactive one can be edited but not deactivated.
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
      <OutcomeLine {...status} />
      <FormSheet visible={open === "new"} title="New receiving account" busy={saving} onClose={close}>
        {open === "new" ? form(null) : null}
      </FormSheet>
      <FormSheet visible={open !== null && open !== "new"} title="Receiving account" busy={saving} onClose={close}>
        {open !== null && open !== "new" ? form(open) : null}
      </FormSheet>
    </Panel>
  );
}
