/*
 * Lists the versions of one note, each with its text, who wrote it and when. The state from
 * useNoteHistory decides what is drawn: a loading block, an error line or the list, in the order
 * received.
 */
import { StyleSheet, View } from "react-native";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { StatusLine } from "@/ui/blocks/status-line";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { staffNameOf } from "./note-texts";
import { useNoteHistory } from "./use-note-history";

type NoteHistoryProps = { businessId: string; memberId: string; noteId: string };

export function NoteHistory({ businessId, memberId, noteId }: NoteHistoryProps) {
  // Both hooks stand above the early returns, since React needs the same hooks in the same order
  // on every render.
  const colors = useThemeColors();
  const history = useNoteHistory(businessId, memberId, noteId);
  // These two returns narrow the state to "ready"; only then does it have revisions to read below.
  if (history.status === "loading") return <LoadingBlock what="history" />;
  if (history.status === "failed") return <StatusLine tone="danger" message={history.message} />;
  // The heading counts these: one gives "1 version", none or several give "versions". A retracted
  // entry reads "Retracted" whatever its body holds.
  const { revisions } = history;
  return (
    <View style={styles.history}>
      <ThemedText kind="label" strong>{`History · ${revisions.length} ${revisions.length === 1 ? "version" : "versions"}`}</ThemedText>
      {revisions.map(({ id, body, retracted, revisedByDisplayName, createdAt }) => (
        <View key={id} style={[styles.version, { borderColor: colors.line }]}>
          <ThemedText kind="body">{retracted ? "Retracted" : (body ?? "This version has no text.")}</ThemedText>
          <Note kind="caption" text={`${staffNameOf(revisedByDisplayName)} · ${formatDateTime(createdAt)}`} />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  history: { gap: spacingTokens.sm },
  version: { borderLeftWidth: 2, paddingLeft: spacingTokens.md, gap: 2 },
});
