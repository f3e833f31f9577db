/*
 * Shows a member's notes, with a form for new ones and sheets for editing and retracting.
 * useMemberNotes supplies the list with a status: a denied one removes the panel, while loading,
 * failed and ready change only the list area and leave the form in place. The form and the sheets
 * receive the same list and take function, and the role decides what may be changed or made
 * visible to the member.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { StaffRole } from "@/features/frame/role-rights";
import type { MemberNote } from "@/features/members/record/member-record";
import { useFirstFew } from "@/features/members/use-first-few";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import { NoteCard } from "./note-card";
import { NoteComposer } from "./note-composer";
import { canChangeNote, canMarkMemberVisible } from "./note-rules";
import { NoteSheets, type NoteWork } from "./note-sheets";
import { useMemberNotes } from "./use-member-notes";

type MemberNotesSectionProps = {
  businessId: string;
  memberId: string;
  role: StaffRole | null;
  branches: readonly { id: string; name: string }[];
  online: boolean;
  /** What the record's own read found; null when it found out nothing. */
  known?: readonly MemberNote[] | null;
};

const INFO = [
  "Coordination notes about this member for your team.",
  "Every edit keeps its earlier versions, and retracting a note hides it from the list but keeps its history.",
];

/** What the staff tell each other about a member. It needs the server, and is not there for whoever may not read notes. */
export function MemberNotesSection({ businessId, memberId, role, branches, online, known }: MemberNotesSectionProps) {
  const { list, take, includeRetracted, toggleRetracted, reload } = useMemberNotes({ businessId, memberId, online, known });
  // A list that is read again keeps its place, so that the form below stays under the finger.
  const [height, setHeight] = useState(0);
  // An empty array stands in until the list is ready, so the hook for the first few can run in
  // every state.
  const notes = list.status === "ready" ? list.notes : [];
  // Null tells the form and the sheets that no list is ready, which differs from a ready list
  // without notes.
  const noteList = { notes: list.status === "ready" ? notes : null, take };
  // Hooks must run in the same order on every render, so this one and the state after it come
  // before the early returns.
  const { shown, more } = useFirstFew(notes, "notes");
  // The note being edited or retracted, or null. A closing sheet names the work that ended, and
  // the state is cleared only if that same object is still open, so a late end of one edit does
  // not close a sheet opened since.
  const [work, setWork] = useState<NoteWork | null>(null);
  // Checked before the denial, so without a connection the panel says so whatever the list's
  // status is.
  if (!online) {
    return (
      <Panel title="Notes">
        <Note text="Notes need a connection." />
      </Panel>
    );
  }
  if (list.status === "denied") return null;
  // This covers publishing in general; whether an existing note may be changed is asked for each
  // note, since it also depends on that note's current visibility.
  const canPublish = canMarkMemberVisible(role);
  const isLoading = list.status === "loading";
  // The title counts all the notes read, not just the few shown. The height is measured only while
  // the list is not loading, so the loading block cannot overwrite the size it has to hold; on the
  // first load that size is 0 and reserves nothing.
  return (
    <Panel title={notes.length > 0 ? `Notes · ${notes.length}` : "Notes"} info={INFO}>
      <View
        style={[styles.list, isLoading && { minHeight: height }]}
        onLayout={isLoading ? undefined : ({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      >
        {isLoading ? <LoadingBlock what="notes" /> : null}
        {list.status === "failed" ? (
          <>
            <StatusLine tone="danger" message={list.message} />
            <ActionButton label="Try again" variant="quiet" onPress={reload} />
          </>
        ) : null}
        {list.status === "ready" && notes.length === 0 ? <Note text="No notes on this member yet." /> : null}
        {shown.map((note) => (
          <NoteCard
            key={note.id}
            note={note}
            businessId={businessId}
            memberId={memberId}
            branches={branches}
            canChange={canChangeNote(role, note.currentRevision.memberVisible)}
            onEdit={() => setWork({ kind: "edit", note })}
            onRetract={() => setWork({ kind: "retract", note })}
          />
        ))}
        {more}
        {list.status === "ready" ? <CheckRow onlyShows label="Show retracted notes" checked={includeRetracted} onPress={toggleRetracted} /> : null}
      </View>
      <NoteComposer businessId={businessId} memberId={memberId} branches={branches} canPublish={canPublish} list={noteList} />
      <NoteSheets
        work={work}
        businessId={businessId}
        memberId={memberId}
        canPublish={canPublish}
        list={noteList}
        onClose={(ended) => setWork((open) => (open === ended ? null : open))}
      />
    </Panel>
  );
}

const styles = StyleSheet.create({ list: { gap: spacingTokens.sm } });
