import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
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
  /** Ends with the write. */
  onSubmit: (name: string) => Promise<void>;
  onCancel: () => void;
};

export function BranchNameForm({ label, initial = "", busy, error, onSubmit, onCancel }: BranchNameFormProps) {
  const [name, setName] = useState(initial);
  const [invalid, setInvalid] = useState<string | null>(null);
  const { busy: isSaving, save } = useSave();
  const locked = busy || isSaving;
  const submit = () => {
    const problem = branchNameError(name);
    setInvalid(problem);
    if (!problem && !locked) save(() => onSubmit(name));
  };
  return (
    <>
      <Field
        label={label}
        value={name}
        onChangeText={(text) => {
          setName(text);
          setInvalid(null);
        }}
        autoCapitalize="words"
        hint="This is the label staff and members see."
        error={invalid}
        editable={!locked}
        onSubmitEditing={submit}
      />
      <PinnedBar>
        <StatusLine tone="danger" message={error} />
        <ActionPair
          main={<ActionButton label={isSaving ? "Saving…" : "Save branch name"} disabled={locked || branchNameError(name) !== null} onPress={submit} />}
          other={<ActionButton label="Cancel" variant="quiet" disabled={locked} onPress={onCancel} />}
        />
      </PinnedBar>
    </>
  );
}
