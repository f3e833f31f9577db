/*
 * Draws one arrival of the day as a row that can be pressed: time, member, check-out if there is
 * one, and a pill for the basis of admission. The row keeps no state; it passes the member's id up
 * on a press and its height up after layout. Large text changes the arrangement from side by side
 * to stacked.
 */
import { StyleSheet, View } from "react-native";
import { Pill } from "@/ui/blocks/status-chip";
import { formatTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { type StatusTone, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { Arrivals } from "./use-branch-day";

type ArrivalRowProps = {
  visit: Arrivals["visits"][number];
  /**
   * Arrival and check-out are both formatted in this zone, so that the two times of a row can be
   * compared.
   */
  timeZone: string;
  /** Then each fact has a line of its own, and the name as many as it needs. */
  isLargeText: boolean;
  onPress: (memberId: string) => void;
  /** Large text makes rows higher, and the list's height follows. */
  onHeight: (height: number) => void;
};

export function ArrivalRow({ visit, timeZone, isLargeText, onPress, onHeight }: ArrivalRowProps) {
  const colors = useThemeColors();
  const arrived = formatTime(visit.arrivedAt, timeZone);
  // Worked out once, because the pill and the spoken label must use the same word.
  const basis = basisPill(visit.admissionBasis);
  return (
    <Pressable
      role="button"
      aria-label={`${visit.memberName}, arrived ${arrived}, ${basis.label}`}
      accessibilityHint="Opens this member"
      onPress={() => onPress(visit.memberId)}
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
      style={({ pressed }) => [styles.row, !isLargeText && styles.sideBySide, { borderColor: colors.line }, pressed && styles.pressed]}
    >
      <ThemedText kind="label" tone="muted" style={styles.time}>
        {arrived}
      </ThemedText>
      <View style={!isLargeText && styles.member}>
        <ThemedText kind="row" numberOfLines={isLargeText ? undefined : 1}>
          {visit.memberName}
        </ThemedText>
        {visit.checkedOutAt ? (
          <Note kind="caption" text={visit.isCheckOutWaiting ? "Out · waits to be sent" : `Out ${formatTime(visit.checkedOutAt, timeZone)}`} />
        ) : null}
      </View>
      <Pill label={basis.label} tone={basis.tone} />
    </Pressable>
  );
}

/**
 * Only "covered" gets the success tone. Null and any value not named here fall through to
 * "Unchecked", so a new basis shows up as that until it has a case of its own.
 */
function basisPill(basis: string | null): { label: string; tone: StatusTone } {
  if (basis === "covered") return { label: "Covered", tone: "success" };
  return { label: basis === "no_current_period" ? "No period" : "Unchecked", tone: "neutral" };
}

/**
 * React Native stacks children in a column by default, so large text needs no style of its own: it
 * just goes without sideBySide and the flexible member column. The height of 56 is a minimum, and
 * the row may grow beyond it.
 */
const styles = StyleSheet.create({
  row: { minHeight: 56, gap: spacingTokens.sm, paddingVertical: spacingTokens.sm, borderBottomWidth: 1 },
  sideBySide: { flexDirection: "row", alignItems: "center" },
  pressed: { opacity: 0.6 },
  time: { minWidth: 62 },
  member: { flex: 1, gap: 2 },
});
