/*
 * A form for one branch name, either empty or filled in beforehand. The text is kept here and goes
 * to `onSubmit` as typed, so trimming is left to the caller. The field shows what is wrong with
 * the name itself, while the bar below shows a failed save.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { branchNameError } from "./branch-rules";

type BranchNameFormProps = {
  label: string;
  initial?: string;
  busy: boolean;
  /** What became of the last save. */
  error?: string;
  /**
   * Runs on each change of the text, so that the owner can drop a failure that was about the
   * earlier name.
   */
  onEdit: () => void;
  onSubmit: (name: string) => void;
  onCancel: () => void;
};

export function BranchNameForm({ label, initial = "", busy, error, onEdit, onSubmit, onCancel }: BranchNameFormProps) {
  // `initial` is read on mount only; another branch needs a newly mounted form.
  const [name, setName] = useState(initial);
  const [invalid, setInvalid] = useState<string | null>(null);
  const submit = () => {
    const problem = branchNameError(name);
    setInvalid(problem);
    // The keyboard can submit without the button, so its conditions are checked here again.
    if (!problem && !busy) onSubmit(name);
  };
  return (
    <>
      <Field
        label={label}
        value={name}
        onChangeText={(text) => {
          setName(text);
          setInvalid(null);
          onEdit();
        }}
        autoCapitalize="words"
        hint="This is the label staff and members see."
        error={invalid}
        editable={!busy}
        onSubmitEditing={submit}
      />
      <PinnedBar>
        <StatusLine tone="danger" message={error} />
        <ActionPair
          main={<ActionButton label={busy ? "Saving…" : "Save branch name"} disabled={busy || branchNameError(name) !== null} onPress={submit} />}
          other={<ActionButton label="Cancel" variant="quiet" disabled={busy} onPress={onCancel} />}
        />
      </PinnedBar>
    </>
  );
}
