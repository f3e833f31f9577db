/*
 * Edits an existing note by saving a new revision through useNoteSave. The form starts from the
 * revision it was opened with and sends that revision's id along, so a colleague's change in
 * between is refused instead of overwritten. A finished save closes the form through onClose, as
 * Cancel does.
 */
import { useState } from "react";
import type { MemberNote } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Field } from "@/ui/forms/field";
import { Note } from "@/ui/text/note";
import { noteAudiencePayload, noteBodyMaxLength } from "./note-rules";
import { type NoteList, useNoteSave } from "./use-note-save";

type NoteEditorProps = {
  note: MemberNote;
  businessId: string;
  memberId: string;
  /** The account may show notes to the member. */
  canPublish: boolean;
  list: NoteList;
  onClose: () => void;
};

export function NoteEditor({ note, businessId, memberId, canPublish, list, onClose }: NoteEditorProps) {
  // The save names this revision as the expected one. NoteSheets keys the form by the revision id,
  // so another revision gets a fresh form and this value stays in step with the draft.
  const { currentRevision: opened } = note;
  // Read on mounting only; a later note prop would not refill the fields. A null body becomes
  // empty text, which cannot be saved until something is typed.
  const [draft, setDraft] = useState({ body: opened.body ?? "", memberVisible: opened.memberVisible });
  const { body, memberVisible } = draft;
  const { busy, status, send } = useNoteSave({ businessId, write: "revise", list, draft, onSaved: onClose });
  const isEmpty = body.trim() === "";
  const saveRevision = () => {
    if (isEmpty) return;
    // The check needs the same note, a new revision id and the trimmed text. Say the note was
    // opened at r1: the typed text under r2 counts as saved, but under r1 it does not. Without the
    // id test, a save that changes only the visibility would look done before it was written.
    send({ memberId, noteId: note.id, body, ...noteAudiencePayload(canPublish, memberVisible), expectedRevisionId: opened.id }, (newest) =>
      newest.some(({ id, currentRevision }) => id === note.id && currentRevision.id !== opened.id && currentRevision.body === body.trim()),
    );
  };
  return (
    <>
      <Field
        label="Note text"
        multiline
        rows={5}
        autoCapitalize="sentences"
        maxLength={noteBodyMaxLength}
        value={body}
        onChangeText={(body) => setDraft({ ...draft, body })}
      />
      {canPublish ? <CheckRow label="Visible to member" checked={memberVisible} onPress={() => setDraft({ ...draft, memberVisible: !memberVisible })} /> : null}
      <Note
        kind="caption"
        text={
          canPublish
            ? "Notes are gym-only unless you mark them visible. The member sees only the current version."
            : `Only an owner or administrator can mark a note visible to the member. Saving here keeps the note ${opened.memberVisible ? "visible to the member." : "gym-only."}`
        }
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionPair
          main={<ActionButton label={busy ? "Saving…" : "Save changes"} disabled={busy || isEmpty} onPress={saveRevision} />}
          other={<ActionButton label="Cancel" variant="quiet" onPress={onClose} />}
        />
      </PinnedBar>
    </>
  );
}
