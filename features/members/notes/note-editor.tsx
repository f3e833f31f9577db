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
import { useNoteSave } from "./use-note-save";

type NoteEditorProps = {
  note: MemberNote;
  businessId: string;
  memberId: string;
  /** The account may show notes to the member. */
  canPublish: boolean;
  onClose: () => void;
};

export function NoteEditor({ note, businessId, memberId, canPublish, onClose }: NoteEditorProps) {
  const { currentRevision: opened } = note;
  const [body, setBody] = useState(opened.body ?? "");
  const [memberVisible, setMemberVisible] = useState(opened.memberVisible);
  const { busy, error, send } = useNoteSave(businessId, "revise");
  const isEmpty = body.trim() === "";
  const saveRevision = () => {
    if (isEmpty) return;
    send({ memberId, noteId: note.id, body, ...noteAudiencePayload(canPublish, memberVisible), expectedRevisionId: opened.id }, onClose);
  };
  return (
    <>
      <Field label="Note text" multiline rows={5} autoCapitalize="sentences" maxLength={noteBodyMaxLength} value={body} onChangeText={setBody} />
      {canPublish ? <CheckRow label="Visible to member" checked={memberVisible} onPress={() => setMemberVisible(!memberVisible)} /> : null}
      <Note
        kind="caption"
        text={
          canPublish
            ? "Notes are gym-only unless you mark them visible. The member sees only the current version."
            : `Only an owner or administrator can mark a note visible to the member. Saving here keeps the note ${opened.memberVisible ? "visible to the member." : "gym-only."}`
        }
      />
      <PinnedBar>
        <StatusLine tone="danger" message={error} />
        <ActionPair
          main={<ActionButton label={busy ? "Saving…" : "Save changes"} disabled={busy || isEmpty} onPress={saveRevision} />}
          other={<ActionButton label="Cancel" variant="quiet" onPress={onClose} />}
        />
      </PinnedBar>
    </>
  );
}
