/*
 * Lays out the form for a new announcement: the texts, the audience with a recipient count on
 * demand, the time, and a pinned bar with the send button. It keeps no state of its own: values
 * come from the draft in useCompose, and each change goes back through edit as a partial draft,
 * which brings new errors with the next render. Fields that belong to one audience or to a later
 * time appear only while that choice is made, though their contents stay in the draft. While a
 * send is under way, the inputs are locked.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { FormSheet } from "@/ui/forms/form-sheet";
import { GroupHeading } from "@/ui/text/group-heading";
import { audienceKinds, hasErrors } from "./announcement-rules";
import { useCompose } from "./use-compose";

/**
 * Built on the options of the hook, so whatever useCompose asks for becomes a prop here and is
 * handed on without being listed again.
 */
type ComposeSheetProps = Parameters<typeof useCompose>[0] & {
  visible: boolean;
  /**
   * For leaving the form without a send. After a successful one the caller is told through onSent
   * and closes the sheet there.
   */
  onClose: () => void;
  /**
   * The hook needs the ids only, to drop a chosen branch that is no longer in the list; the names
   * are for the choice shown here.
   */
  branches: readonly { id: string; name: string }[];
  /**
   * The id goes into the draft and the label is what the reader sees.
   */
  plans: readonly { id: string; label: string }[];
};

const INTRO =
  "Announcements are one-way. Members can mute announcement push and email in their own settings; the in-app inbox is always kept. Recipients are resolved by the server when it is sent, so the count is an estimate until then.";

/**
 * Made once when the module loads, as the choices never change; it renames kind to the value that
 * Choices expects.
 */
const AUDIENCES = audienceKinds.map(({ kind, label }) => ({ value: kind, label }));

/**
 * The const assertion keeps "now" and "later" as literal types, so the selected value fits the
 * draft without a cast.
 */
const TIMES = [
  { value: "now", label: "Send now" },
  { value: "later", label: "Schedule" },
] as const;

/**
 * The plans are taken out before the rest is passed on, because only the form uses them. The
 * branches stay in the options, since both the form and the hook need them.
 */
export function ComposeSheet({ visible, onClose, plans, ...options }: ComposeSheetProps) {
  // The errors are there from the first render, so the send button starts disabled until both
  // texts are filled in. The recipient count needs a complete audience only and can be asked for
  // before anything is written. A wrong number of days is shown at its field; for the other
  // audiences the error has a line of its own.
  const { draft, errors, edit, canCount, count, checkAudience, status, busy, send } = useCompose(options);
  // While counting, the count has no text, so the label of the button is what shows the progress.
  const counting = count?.state === "counting";
  return (
    <FormSheet visible={visible} title="New announcement" intro={INTRO} busy={busy} onClose={onClose}>
      <Field
        label="Title"
        placeholder="e.g. Diwali opening hours"
        value={draft.title}
        onChangeText={(title) => edit({ title })}
        error={errors.title}
        editable={!busy}
        autoCapitalize="sentences"
      />
      <Field
        label="Message"
        placeholder="What should members know?"
        multiline
        value={draft.body}
        onChangeText={(body) => edit({ body })}
        error={errors.body}
        editable={!busy}
        autoCapitalize="sentences"
      />
      <CheckRow
        label="Mark as important"
        detail="Marks it important in the member inbox and also sends an email."
        checked={draft.important}
        disabled={busy}
        onPress={() => edit({ important: !draft.important })}
      />

      <GroupHeading text="Audience" />
      <Choices name="Audience" options={AUDIENCES} selected={draft.audienceKind} disabled={busy} onSelect={(audienceKind) => edit({ audienceKind })} />
      {draft.audienceKind === "branch" ? (
        <BranchChoice name="Branch" branches={options.branches} selectedId={draft.branchId} disabled={busy} onSelect={(branchId) => edit({ branchId })} />
      ) : null}
      {draft.audienceKind === "plan" ? (
        <Choices
          name="Plan"
          options={plans.map(({ id, label }) => ({ value: id, label }))}
          selected={draft.planId}
          disabled={busy}
          onSelect={(planId) => edit({ planId })}
        />
      ) : null}
      {draft.audienceKind === "expiring" ? (
        <Field
          label="Days ahead"
          hint="Memberships ending within this many days."
          keyboardType="number-pad"
          value={draft.days}
          onChangeText={(days) => edit({ days })}
          error={errors.audience}
          editable={!busy}
        />
      ) : (
        <StatusLine tone="danger" message={errors.audience} />
      )}
      <ActionButton variant="quiet" label={counting ? "Counting…" : "Check recipient count"} disabled={counting || !canCount} onPress={checkAudience} />
      <StatusLine tone={count?.state === "failed" ? "danger" : "muted"} message={count?.text} />

      <GroupHeading text="When" />
      <Choices name="When" options={TIMES} selected={draft.when} disabled={busy} onSelect={(when) => edit({ when })} />
      {draft.when === "later" ? (
        <Field
          label="Scheduled date and time"
          hint="Device-local time, YYYY-MM-DDTHH:mm, up to 90 days ahead."
          dateForm="YYYY-MM-DDTHH:MM"
          placeholder="2026-11-20T09:30"
          value={draft.scheduledLocal}
          onChangeText={(scheduledLocal) => edit({ scheduledLocal })}
          error={errors.schedule}
          editable={!busy}
        />
      ) : null}
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Sending…" : draft.when === "later" ? "Schedule" : "Send now"} disabled={busy || hasErrors(errors)} onPress={send} />
      </PinnedBar>
    </FormSheet>
  );
}
