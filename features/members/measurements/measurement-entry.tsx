/*
 * Draws one measurement as a row: weight and day in a strong first line, the other facts in muted
 * lines below, and up to two actions beside them. It keeps no state. The caller decides which
 * actions there are by passing a callback or null.
 */
import { StyleSheet, View } from "react-native";
import type { MemberMeasurement } from "@/features/members/record/member-record";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { InlineAction } from "@/ui/forms/inline-action";
import { formatDayShort } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { entryDetails, recorderName } from "./measurement-words";

type MeasurementEntryProps = {
  entry: MemberMeasurement;
  /** Null where the action is not offered. */
  onCorrect: (() => void) | null;
  onHistory: (() => void) | null;
};

export function MeasurementEntry({ entry, onCorrect, onHistory }: MeasurementEntryProps) {
  const colors = useThemeColors();
  // The day goes into the spoken labels too, since "Correct" alone would sound the same in every
  // row.
  const day = formatDayShort(entry.measuredOn);
  // The count includes the first recording: 3 revisions read "corrected 2×", and 1 adds nothing.
  const corrections = entry.revisionCount > 1 ? ` · corrected ${entry.revisionCount - 1}×` : "";
  // An entry with a weight alone gives an empty first line, and one without a note an empty
  // second; both are skipped below. The last line is always there, as `recorderName` falls back to
  // fixed words.
  const lines = [entryDetails(entry).join(" · "), entry.note && `“${entry.note}”`, recorderName(entry) + corrections];
  return (
    <WrapRow style={[styles.entry, { borderColor: colors.line }]}>
      <Share least={160} style={styles.words}>
        <ThemedText kind="label" strong>{`${entry.weightKg} kg · ${day}`}</ThemedText>
        {lines.map((line) =>
          line ? (
            <ThemedText key={line} kind="caption" tone="muted">
              {line}
            </ThemedText>
          ) : null,
        )}
      </Share>
      <View style={styles.actions}>
        {onCorrect ? <InlineAction label="Correct" spokenLabel={`Correct the ${day} entry`} onPress={onCorrect} /> : null}
        {onHistory ? <InlineAction label="History" spokenLabel={`History of the ${day} entry`} onPress={onHistory} /> : null}
      </View>
    </WrapRow>
  );
}

const styles = StyleSheet.create({
  entry: { paddingTop: spacingTokens.sm, borderTopWidth: 1 },
  words: { gap: 2 },
  actions: { flexDirection: "row", gap: spacingTokens.sm },
});
