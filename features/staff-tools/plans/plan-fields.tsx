/*
 * Draws the form for one plan draft and keeps no state of its own. Values come from `editor`, and
 * each change goes back through `edit` or `setKind`. The draft is validated on each render, which
 * supplies the error texts and decides whether "Review change" can be pressed. While the editor is
 * busy the inputs are locked, so the draft cannot be altered from here.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { MoneyField } from "@/ui/forms/money-field";
import { toggled } from "@/ui/forms/toggled";
import { GroupHeading } from "@/ui/text/group-heading";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { planKinds, planScopes, validatePlanDraft } from "./membership-plan-rules";
import type { usePlanEditor } from "./use-plan-editor";

type PlanFieldsProps = {
  /**
   * Taken from the hook's return type, so a change there is checked against the use made of it
   * here.
   */
  editor: ReturnType<typeof usePlanEditor>;
  isNew: boolean;
  currency: string;
  branches: readonly { id: string; name: string }[];
  /**
   * When false, the coverage choices and branch ticks are replaced by a note.
   */
  editScope: boolean;
};

/**
 * `Choices` takes value and label pairs. They are built once from the rule tables, so the order
 * and wording are settled there.
 */
const KINDS = planKinds.map(({ kind, label }) => ({ value: kind, label }));
const SCOPES = planScopes.map(({ scope, label }) => ({ value: scope, label }));

export function PlanFields({ editor, isNew, currency, branches, editScope }: PlanFieldsProps) {
  // `kind` stands beside the draft and not in it. It can be chosen for a new plan only, because
  // `planSaveBody` leaves it out for an existing one.
  const { draft, kind, setKind, edit, busy, message, review } = editor;
  // The same check runs again in the sheet on the reviewed draft, so the form and the review apply
  // the same rules.
  const check = validatePlanDraft(draft, currency);
  // The empty object lets each field read its error without a test; a missing one is undefined.
  const errors = check.ok ? {} : check.errors;
  // Hands over the whole new list of ids, worked out from the current draft. Ticks that remain
  // under another scope do no harm, since `validatePlanDraft` drops them.
  const toggleBranch = (id: string) => edit({ branchIds: toggled(draft.branchIds, id) });
  return (
    <>
      {isNew ? (
        <>
          <GroupHeading text="How long one membership lasts" />
          <Choices name="How long one membership lasts" options={KINDS} selected={kind} disabled={busy} onSelect={setKind} />
        </>
      ) : null}
      <Field
        label="Plan name"
        hint="The name members see, for example Monthly or Strength."
        value={draft.label}
        onChangeText={(label) => edit({ label })}
        error={errors.label}
        editable={!busy}
        autoCapitalize="sentences"
      />
      <MoneyField
        label={`Price (${currency})`}
        hint={`Digits only, in ${currency}.`}
        currency={currency}
        value={draft.priceText}
        onChangeText={(priceText) => edit({ priceText })}
        error={errors.price}
        editable={!busy}
      />
      <CheckRow
        label="Offered to members"
        detail="An unoffered plan stays in the catalog but cannot be sold."
        checked={draft.offered}
        disabled={busy}
        onPress={() => edit({ offered: !draft.offered })}
      />
      {editScope ? (
        <>
          <GroupHeading text="Branch coverage" />
          <Choices name="Branch coverage" options={SCOPES} selected={draft.scope} disabled={busy} onSelect={(scope) => edit({ scope })} />
          <ThemedText kind="caption" tone="muted">
            {planScopes.find(({ scope }) => scope === draft.scope)?.hint}
          </ThemedText>
          {draft.scope === "selected"
            ? branches.map(({ id, name }) => (
                <CheckRow key={id} label={name} checked={draft.branchIds.includes(id)} disabled={busy} onPress={() => toggleBranch(id)} />
              ))
            : null}
          <StatusLine tone="danger" message={errors.branches} />
        </>
      ) : (
        <Note kind="caption" text="This plan covers every branch." />
      )}
      <Field
        label="Reason for this change"
        hint="Optional, up to 200 characters. Saved with this revision and shown in history."
        multiline
        value={draft.reasonText}
        onChangeText={(reasonText) => edit({ reasonText })}
        error={errors.reason}
        editable={!busy}
        autoCapitalize="sentences"
      />
      <PinnedBar>
        {/* Of a held save that was refused: it had no review to go back to. */}
        <StatusLine tone="danger" message={message} />
        <ActionButton label="Review change" disabled={busy || !check.ok} onPress={review} />
      </PinnedBar>
    </>
  );
}
