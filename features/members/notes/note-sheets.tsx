import { useState } from "react";
import type { MemberNote } from "@/features/members/record/member-record";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { NoteEditor } from "./note-editor";
import { RetractConfirm } from "./retract-confirm";
import type { NoteList } from "./use-note-save";

/** What is done to a note, as it was when the sheet opened: the server refuses it once a colleague has changed the note. */
export type NoteWork = { kind: "edit" | "retract"; note: MemberNote };

type NoteSheetsProps = {
  /** Null while none is open. */
  work: NoteWork | null;
  businessId: string;
  memberId: string;
  /** The account may show notes to the member. */
  canPublish: boolean;
  list: NoteList;
  /** Names the work that has ended: by then another sheet may be open. */
  onClose: (ended: NoteWork) => void;
};

/** The sheets for notes stand outside the list, which may lose the note while somebody types. */
export function NoteSheets({ work, businessId, memberId, canPublish, list, onClose }: NoteSheetsProps) {
  // A sheet that closes still shows what it held.
  const [last, setLast] = useState(work);
  if (work && work !== last) setLast(work);
  if (!last) return null;
  const close = () => onClose(last);
  const form = { key: last.note.currentRevision.id, note: last.note, businessId, memberId, list, onClose: close };
  return (
    <>
      <TitledSheet title="Edit note" visible={work?.kind === "edit"} onClose={close}>
        <NoteEditor {...form} canPublish={canPublish} />
      </TitledSheet>
      <TitledSheet title="Retract this note?" visible={work?.kind === "retract"} onClose={close}>
        <RetractConfirm {...form} />
      </TitledSheet>
    </>
  );
}
