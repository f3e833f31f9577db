/*
 * Shows one note as a card, drawn from its current revision: the text, a line of facts, the
 * creator and a row of actions. Editing and retracting are handed to the caller's callbacks; the
 * card itself holds only whether its history is open. NoteHistory is mounted just while it is
 * open, so the versions are not asked for before somebody wants them.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { MemberNote } from "@/features/members/record/member-record";
import { useNow } from "@/platform/page/clock";
import { InlineAction, InlineActions } from "@/ui/forms/inline-action";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { NoteHistory } from "./note-history";
import { noteFacts, staffNameOf } from "./note-texts";

type NoteCardProps = {
  note: MemberNote;
  businessId: string;
  memberId: string;
  branches: readonly { id: string; name: string }[];
  /**
   * When this is false the card says that members can see the note, so pass false for that reason
   * alone, as canChangeNote does.
   */
  canChange: boolean;
  onEdit: () => void;
  onRetract: () => void;
};

export function NoteCard({ note, businessId, memberId, branches, canChange, onEdit, onRetract }: NoteCardProps) {
  const colors = useThemeColors();
  const [isHistoryShown, setHistoryShown] = useState(false);
  // The clock is read here and handed on, so noteFacts stays a plain function of its arguments.
  const facts = noteFacts(note, branches, useNow());
  // Retracted outranks the other two: a retracted note shows neither its text nor the member
  // badge, even if the revision still carries both. A null body gets a sentence of its own.
  const { body, retracted, memberVisible } = note.currentRevision;
  return (
    <View style={[styles.card, { borderColor: colors.line }]}>
      <ThemedText kind="body">{retracted ? "This note was retracted." : (body ?? "This note has no text.")}</ThemedText>
      {memberVisible && !retracted ? (
        <ThemedText kind="caption" strong tone="success">
          Visible to member
        </ThemedText>
      ) : null}
      <Note kind="caption" text={facts} />
      <Note kind="caption" text={`Created by ${staffNameOf(note.createdByDisplayName)}`} />
      <InlineActions>
        {canChange ? <InlineAction label="Edit note" onPress={onEdit} /> : null}
        <InlineAction
          label={isHistoryShown ? "Hide history" : "History"}
          spokenLabel={isHistoryShown ? "Hide history" : "Show history"}
          onPress={() => setHistoryShown(!isHistoryShown)}
        />
        {canChange && !retracted ? <InlineAction label="Retract note" tone="danger" onPress={onRetract} /> : null}
      </InlineActions>
      {canChange ? null : <Note kind="caption" text="Members can see this note, so only an owner or administrator can edit or retract it." />}
      {isHistoryShown ? <NoteHistory businessId={businessId} memberId={memberId} noteId={note.id} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radiusTokens.sm, padding: spacingTokens.md, gap: spacingTokens.xs },
});
