/*
 * Edits one receiving account, or a new one when `current` is null. The draft in state is checked
 * on each render; the result goes to `SettingForm`, together with all that the save hook returns,
 * and the form's label error sits under the label field. The hook gets the props and the draft,
 * and its busy flag locks the inputs.
 */
import { useState } from "react";
import { receivingAccountKinds } from "@/contracts/payments/payment-collection-modes";
import { SettingForm } from "@/features/settings/setting-form";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { Note } from "@/ui/text/note";
import {
  emptyReceivingAccountDraft,
  type ReceivingAccountDraft,
  receivingAccountDraftFrom,
  receivingAccountKindHints,
  receivingAccountKindLabels,
  validateReceivingAccountDraft,
} from "./receiving-account-rules";
import { type AccountSaveProps, useReceivingAccountSave } from "./use-receiving-accounts";

export type Branch = { id: string; name: string };

/**
 * The options follow the order of the contract's list, and the labels are a record over the same
 * kinds, so a kind added there needs a label before this compiles.
 */
const KINDS = receivingAccountKinds.map((kind) => ({ value: kind, label: receivingAccountKindLabels[kind] }));
/**
 * Stands in the scope choice for a `branchId` of null. It is mapped both ways below, by `?? ALL`
 * on the way in and `|| null` on the way out, and the two must stay in step.
 */
const ALL = "";

export function ReceivingAccountForm({ branches, ...props }: AccountSaveProps & { branches: readonly Branch[] }) {
  const { current } = props;
  // Runs once per mount, so another `current` on a mounted form would not refill the draft. The
  // panel mounts the form anew for each opening.
  const [draft, setDraft] = useState(() => (current ? receivingAccountDraftFrom(current) : emptyReceivingAccountDraft()));
  const change = (fields: Partial<ReceivingAccountDraft>) => setDraft((held) => ({ ...held, ...fields }));
  // Also refuses an edit that changes nothing, and reports it as a label error, so that message
  // appears under the label field even if the label is fine.
  const check = validateReceivingAccountDraft(draft, current);
  const saving = useReceivingAccountSave(props, draft);
  const { busy } = saving;
  const scopes = [{ value: ALL, label: "All branches" }, ...branches.map(({ id, name }) => ({ value: id, label: name }))];
  return (
    <SettingForm
      label={current ? "Save receiving account" : "Add receiving account"}
      reason={draft.reason}
      onReason={(reason) => change({ reason })}
      reasonHint="Optional note saved with the change."
      check={check}
      {...saving}
    >
      <Choices ground="background" name="Kind" options={KINDS} selected={draft.kind} disabled={busy} onSelect={(kind) => change({ kind })} />
      <Note kind="caption" text={receivingAccountKindHints[draft.kind]} />
      <Field
        label="Label"
        value={draft.label}
        onChangeText={(label) => change({ label })}
        editable={!busy}
        autoCapitalize="sentences"
        placeholder="e.g. Example Bank current account"
        error={check.ok ? null : check.errors.label}
      />
      <Choices
        ground="background"
        name="Scope"
        options={scopes}
        selected={draft.branchId ?? ALL}
        disabled={busy}
        onSelect={(id) => change({ branchId: id || null })}
      />
      {current ? (
        <CheckRow
          label="Active"
          detail="An inactive row stays in the register and stops being offered."
          checked={draft.active}
          disabled={busy}
          onPress={() => change({ active: !draft.active })}
        />
      ) : null}
    </SettingForm>
  );
}
