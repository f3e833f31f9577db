import { useState } from "react";
import { receivingAccountKinds } from "@/contracts/payments/payment-collection-modes";
import type { SettingsOwner } from "@/features/settings/save-setting";
import type { ReceivingAccount } from "@/features/settings/setting-reads";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { ThemedText } from "@/ui/text/themed-text";
import {
  emptyReceivingAccountDraft,
  type ReceivingAccountDraft,
  receivingAccountDraftFrom,
  receivingAccountKindHints,
  receivingAccountKindLabels,
  validateReceivingAccountDraft,
} from "./receiving-account-rules";
import { useReceivingAccountSave } from "./use-receiving-accounts";

export type Branch = { id: string; name: string };

type ReceivingAccountFormProps = SettingsOwner & {
  branches: readonly Branch[];
  /** Null for a new one. */
  current: ReceivingAccount | null;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string) => void;
};

const KINDS = receivingAccountKinds.map((kind) => ({ value: kind, label: receivingAccountKindLabels[kind] }));
const ALL = "";

export function ReceivingAccountForm({ branches, ...props }: ReceivingAccountFormProps) {
  const { current } = props;
  const [draft, setDraft] = useState(() => (current ? receivingAccountDraftFrom(current) : emptyReceivingAccountDraft()));
  const change = (fields: Partial<ReceivingAccountDraft>) => setDraft((held) => ({ ...held, ...fields }));
  const check = validateReceivingAccountDraft(draft, current);
  const { busy, status, save } = useReceivingAccountSave(props);
  const scopes = [{ value: ALL, label: "All branches" }, ...branches.map(({ id, name }) => ({ value: id, label: name }))];
  return (
    <>
      <ThemedText kind="label" tone="muted">
        Kind
      </ThemedText>
      <Choices name="Kind" options={KINDS} selected={draft.kind} disabled={busy} onSelect={(kind) => change({ kind })} />
      <ThemedText kind="caption" tone="muted">
        {receivingAccountKindHints[draft.kind]}
      </ThemedText>
      <Field
        label="Label"
        value={draft.label}
        onChangeText={(label) => change({ label })}
        editable={!busy}
        autoCapitalize="sentences"
        placeholder="e.g. Example Bank current account"
        error={check.ok ? null : check.errors.label}
      />
      <ThemedText kind="label" tone="muted">
        Scope
      </ThemedText>
      <Choices name="Scope" options={scopes} selected={draft.branchId ?? ALL} disabled={busy} onSelect={(id) => change({ branchId: id || null })} />
      {current ? (
        <CheckRow
          label="Active"
          detail="An inactive row stays in the register and stops being offered."
          checked={draft.active}
          disabled={busy}
          onPress={() => change({ active: !draft.active })}
        />
      ) : null}
      <Field
        label="Reason"
        value={draft.reason}
        onChangeText={(reason) => change({ reason })}
        editable={!busy}
        autoCapitalize="sentences"
        multiline
        hint="Optional note saved with the change."
      />
      <StatusLine {...status} />
      <ActionButton
        label={busy ? "Saving…" : current ? "Save receiving account" : "Add receiving account"}
        disabled={busy || !check.ok}
        onPress={() => check.ok && save(check.payload, draft.active)}
      />
    </>
  );
}
