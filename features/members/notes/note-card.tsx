import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { MemberNote } from "@/features/members/record/member-record";
import { InlineAction, InlineActions } from "@/ui/forms/inline-action";
import { TitledSheet } from "@/ui/sheets/titled-sheet";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { NoteEditor } from "./note-editor";
import { NoteHistory } from "./note-history";
import { noteFacts, staffNameOf } from "./note-texts";
import { RetractConfirm } from "./retract-confirm";

type NoteCardProps = {
  note: MemberNote;
  businessId: string;
  memberId: string;
  branches: readonly { id: string; name: string }[];
  /** The account may show notes to the member. */
  canPublish: boolean;
  canChange: boolean;
  onChanged: () => void;
};

export function NoteCard({ note, businessId, memberId, branches, canPublish, canChange, onChanged }: NoteCardProps) {
  const colors = useThemeColors();
  const [isHistoryShown, setHistoryShown] = useState(false);
  const [openSheet, setOpenSheet] = useState<"edit" | "retract" | null>(null);
  const [facts] = useState(() => noteFacts(note, branches, Date.now()));
  const { body, retracted, memberVisible } = note.currentRevision;
  // The next sheet then begins with what somebody else has written meanwhile.
  const [wasRefused, setWasRefused] = useState(false);
  const close = () => {
    setOpenSheet(null);
    if (wasRefused) onChanged();
  };
  const changed = () => {
    setOpenSheet(null);
    onChanged();
  };
  const form = { note, businessId, memberId, onRefused: () => setWasRefused(true), onCancel: close };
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
        {canChange ? <InlineAction label="Edit note" onPress={() => setOpenSheet("edit")} /> : null}
        <InlineAction
          label={isHistoryShown ? "Hide history" : "History"}
          spokenLabel={isHistoryShown ? "Hide history" : "Show history"}
          onPress={() => setHistoryShown(!isHistoryShown)}
        />
        {canChange && !retracted ? <InlineAction label="Retract note" tone="danger" onPress={() => setOpenSheet("retract")} /> : null}
      </InlineActions>
      {canChange ? null : <Note kind="caption" text="Members can see this note, so only an owner or administrator can edit or retract it." />}
      {isHistoryShown ? <NoteHistory businessId={businessId} memberId={memberId} noteId={note.id} /> : null}
      <TitledSheet title="Edit note" visible={openSheet === "edit"} onClose={close}>
        <NoteEditor {...form} canPublish={canPublish} onSaved={changed} />
      </TitledSheet>
      <TitledSheet title="Retract this note?" visible={openSheet === "retract"} onClose={close}>
        <RetractConfirm {...form} onRetracted={changed} />
      </TitledSheet>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: radiusTokens.sm, padding: spacingTokens.md, gap: spacingTokens.xs },
});
