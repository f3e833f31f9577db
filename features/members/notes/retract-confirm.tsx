/*
 * Asks for confirmation and then retracts the note through useNoteSave. It names the revision it
 * was opened with, so the retraction is meant for the version somebody saw. Success and Cancel
 * both end in onClose.
 */
import type { MemberNote } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { type NoteList, useNoteSave } from "./use-note-save";

type RetractConfirmProps = {
  note: MemberNote;
  businessId: string;
  memberId: string;
  list: NoteList;
  onClose: () => void;
};

export function RetractConfirm({ note, businessId, memberId, list, onClose }: RetractConfirmProps) {
  // No draft is passed, as nothing is typed here.
  const { busy, status, send } = useNoteSave({ businessId, write: "retract", list, onSaved: onClose });
  // The check looks for the note still standing unretracted and turns that round. A list without
  // the note and one that shows it as retracted both count as done; the note still there and not
  // retracted does not.
  const retract = () =>
    send(
      { memberId, noteId: note.id, expectedRevisionId: note.currentRevision.id },
      // The list may leave out what was retracted.
      (newest) => !newest.some(({ id, currentRevision }) => id === note.id && !currentRevision.retracted),
    );
  return (
    <>
      <ThemedText kind="body">
        The note is hidden from the list but its history is kept. Other staff can still see it when they show retracted notes.
      </ThemedText>
      <PinnedBar>
        <StatusLine {...status} />
        <ActionPair
          main={<ActionButton label={busy ? "Retracting…" : "Confirm retract"} disabled={busy} onPress={retract} />}
          other={<ActionButton label="Cancel" variant="quiet" onPress={onClose} />}
        />
      </PinnedBar>
    </>
  );
}
