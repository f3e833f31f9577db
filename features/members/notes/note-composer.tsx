/*
 * Holds the form for a new note and sends it through useNoteSave as a "create". Text, branch and
 * visibility live in one draft object, whose identity tells whether somebody has typed since a
 * save began. After a save the draft is emptied only if it is still that same object.
 */
import { useState } from "react";
import type { MemberNote } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Choices } from "@/ui/forms/choices";
import { Field } from "@/ui/forms/field";
import { Note } from "@/ui/text/note";
import { noteBodyMaxLength } from "./note-rules";
import { type NoteList, useNoteSave } from "./use-note-save";

type NoteComposerProps = {
  businessId: string;
  memberId: string;
  /**
   * With no branches the choice is left out and the note keeps the starting value, the whole gym.
   */
  branches: readonly { id: string; name: string }[];
  /** The account may show notes to the member. */
  canPublish: boolean;
  list: NoteList;
};

const WHOLE_GYM = "";

/**
 * The reset puts a copy of this into state, so the draft after a save is a different object from
 * the one before it, even when both are blank.
 */
const EMPTY = { body: "", branchId: WHOLE_GYM, memberVisible: false };

export function NoteComposer({ businessId, memberId, branches, canPublish, list }: NoteComposerProps) {
  const [draft, setDraft] = useState(EMPTY);
  const { body, branchId, memberVisible } = draft;
  // Merges into the latest state and always makes a new object. The comparison in empty relies on
  // that: typing a letter and deleting it again still counts as a change, and the draft is then
  // kept.
  const change = (changed: Partial<typeof EMPTY>) => setDraft((typed) => ({ ...typed, ...changed }));
  // What somebody has typed on meanwhile is not saved yet.
  const empty = () => setDraft((typed) => (typed === draft ? { ...EMPTY } : typed));
  const { busy, status, send } = useNoteSave({ businessId, write: "create", list, draft, onSaved: empty });
  // Text of spaces alone counts as empty, which disables the button and stops add.
  const isEmpty = body.trim() === "";
  const add = () => {
    if (isEmpty) return;
    // The body is sent as typed but compared trimmed: " Knee injury " matches a listed "Knee
    // injury". A retracted note with the same text does not count.
    const isSame = ({ currentRevision: { body: text, retracted } }: MemberNote) => !retracted && text === body.trim();
    // Visibility is sent only as true; unticked, or without the right to publish, it is left out.
    // The second argument counts the matches, since the same text may already stand in an older
    // note: one match may be that older note, where two would show another beside it.
    send(
      { memberId, body, branchId: branchId || undefined, memberVisible: (canPublish && memberVisible) || undefined },
      (notes) => notes.filter(isSame).length,
    );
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
        onChangeText={(body) => change({ body })}
      />
      {branches.length > 0 ? (
        <Choices
          name="Branch (optional)"
          ground="background"
          options={[{ value: WHOLE_GYM, label: "Whole gym" }, ...branches.map(({ id, name }) => ({ value: id, label: name }))]}
          selected={branchId}
          onSelect={(branchId) => change({ branchId })}
        />
      ) : null}
      {canPublish ? (
        <CheckRow label="Visible to member" checked={memberVisible} onPress={() => change({ memberVisible: !memberVisible })} />
      ) : (
        <Note kind="caption" text="New notes stay gym-only. Only an owner or administrator can mark a note visible to the member." />
      )}
      <StatusLine {...status} />
      <ActionButton label={busy ? "Adding…" : "Add note"} disabled={busy || isEmpty} onPress={add} />
    </>
  );
}
