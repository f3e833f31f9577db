import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { Note } from "@/ui/text/note";
import { noteBodyMaxLength } from "./note-rules";
import { useNoteSave } from "./use-note-save";

type NoteComposerProps = {
  businessId: string;
  memberId: string;
  branches: readonly { id: string; name: string }[];
  /** The account may show notes to the member. */
  canPublish: boolean;
  onCreated: () => void;
};

const WHOLE_GYM = "";

export function NoteComposer({ businessId, memberId, branches, canPublish, onCreated }: NoteComposerProps) {
  const [body, setBody] = useState("");
  const [branchId, setBranchId] = useState<string | null>(null);
  const [memberVisible, setMemberVisible] = useState(false);
  const { busy, error, send } = useNoteSave(businessId, "create");
  const isEmpty = body.trim() === "";

  const add = () => {
    if (isEmpty) return;
    const note = { memberId, body, branchId: branchId ?? undefined, memberVisible: (canPublish && memberVisible) || undefined };
    send(note, () => {
      setBody("");
      setBranchId(null);
      setMemberVisible(false);
      onCreated();
    });
  };

  return (
    <>
      <Field
        label="New note"
        spokenLabel="New internal note"
        placeholder="Add a note for staff…"
        hint={`Up to ${noteBodyMaxLength} characters. Notes are gym-only unless marked visible to the member.`}
        multiline
        autoCapitalize="sentences"
        maxLength={noteBodyMaxLength}
        value={body}
        onChangeText={setBody}
      />
      {branches.length > 0 ? (
        <Choices
          name="Branch (optional)"
          ground="background"
          options={[{ value: WHOLE_GYM, label: "Whole gym" }, ...branches.map(({ id, name }) => ({ value: id, label: name }))]}
          selected={branchId ?? WHOLE_GYM}
          onSelect={(id) => setBranchId(id || null)}
        />
      ) : null}
      {canPublish ? (
        <CheckRow label="Visible to member" checked={memberVisible} onPress={() => setMemberVisible(!memberVisible)} />
      ) : (
        <Note kind="caption" text="New notes stay gym-only. Only an owner or administrator can mark a note visible to the member." />
      )}
      <StatusLine tone="danger" message={error} />
      <ActionButton label={busy ? "Adding…" : "Add note"} disabled={busy || isEmpty} onPress={add} />
    </>
  );
}
