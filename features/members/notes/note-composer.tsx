import { useEffect, useState } from "react";
import type { MemberNote } from "@/features/members/record/member-record";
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
  /** The newest first. */
  notes: readonly MemberNote[];
};

const WHOLE_GYM = "";

export function NoteComposer({ businessId, memberId, branches, canPublish, notes }: NoteComposerProps) {
  const [body, setBody] = useState("");
  const [branchId, setBranchId] = useState<string | null>(null);
  const [memberVisible, setMemberVisible] = useState(false);
  const { busy, error, isUnclear, send, settle } = useNoteSave(businessId, "create");
  const isEmpty = body.trim() === "";
  const clear = () => {
    setBody("");
    setBranchId(null);
    setMemberVisible(false);
  };

  const [newestBefore, setNewestBefore] = useState<string | undefined>();
  const add = () => {
    if (isEmpty) return;
    if (!isUnclear) setNewestBefore(notes[0]?.id);
    send({ memberId, body, branchId: branchId ?? undefined, memberVisible: (canPublish && memberVisible) || undefined }, clear);
  };
  // The answer was lost, and the note stands in the list: left here, it would pass for one that is still to be added.
  const isThere = isUnclear && isAmongNewer(notes, newestBefore, body.trim());
  useEffect(() => {
    if (!isThere) return;
    settle();
    clear();
  });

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
      <StatusLine tone="danger" message={isThere ? null : error} />
      <ActionButton label={busy ? "Adding…" : "Add note"} disabled={busy || isEmpty} onPress={add} />
    </>
  );
}

function isAmongNewer(notes: readonly MemberNote[], newestBefore: string | undefined, body: string): boolean {
  const known = notes.findIndex(({ id }) => id === newestBefore);
  return notes.slice(0, known < 0 ? undefined : known).some(({ currentRevision }) => currentRevision.body === body);
}
