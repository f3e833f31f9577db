/*
 * Controls that choose what the attendance day shows: the branch, live or paused updates, and the
 * date. None of them keeps state. Each draws the values it is given and reports the wanted change
 * through a callback, so a tap shows no result until the parent passes new props.
 */
import { StyleSheet, View } from "react-native";
import { attendanceDayLabel, stepDate } from "@/features/attendance/attendance-rules";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon, type IconName } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import type { AttendanceBranch } from "./attendance-rights";

type BranchBarProps = {
  branches: readonly AttendanceBranch[];
  /**
   * Must be the id of one of the branches for a chip to appear selected; an unknown id leaves them
   * all unselected.
   */
  branchId: string;
  onSelect: (branchId: string) => void;
};

export function BranchBar({ branches, branchId, onSelect }: BranchBarProps) {
  if (branches.length > 1) {
    return (
      <ChipScroller label="Branch">
        {branches.map(({ id, name }) => (
          <OptionChip key={id} label={name} selected={id === branchId} onPress={() => onSelect(id)} />
        ))}
      </ChipScroller>
    );
  }
  // A single branch leaves nothing to choose, so its name stands as plain text. An empty list ends
  // up here too, and the optional access then gives an empty line instead of an error.
  return (
    <ThemedText kind="body" strong>
      {branches[0]?.name}
    </ThemedText>
  );
}

/**
 * The spoken label names what a tap will do, while the visible text names the present state: when
 * on is true the button reads "Live" but is announced as "Pause live updates".
 */
export function LiveSwitch({ on, onChange }: { on: boolean; onChange: (on: boolean) => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      role="button"
      aria-label={on ? "Pause live updates" : "Resume live updates"}
      onPress={() => onChange(!on)}
      style={({ pressed }) => [
        styles.live,
        { backgroundColor: on ? colors.successSoft : colors.panel, borderColor: on ? colors.success : colors.line, opacity: pressed ? 0.75 : 1 },
      ]}
    >
      <Icon name={on ? "pause" : "play"} size={14} color={on ? colors.success : colors.muted} />
      <ThemedText kind="label" strong tone={on ? "success" : "muted"}>
        {on ? "Live" : "Paused"}
      </ThemedText>
    </Pressable>
  );
}

/** Null follows the gym's date. */
type DayStepsProps = { date: string; today: string; onChange: (date: string | null) => void };

/**
 * The arrows report a date one day away, by -1 or +1, and the middle button reports null. Today is
 * the last day on offer, so there both the middle button and the forward arrow are disabled.
 */
export function DaySteps({ date, today, onChange }: DayStepsProps) {
  const colors = useThemeColors();
  // Compared as plain strings, so both dates must come in the same format.
  const isToday = date === today;
  return (
    <View style={[styles.steps, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      <Step icon="chevron-back" label="Previous day" onPress={() => onChange(stepDate(date, -1, today))} />
      <Pressable
        role="button"
        aria-label="Back to today"
        disabled={isToday}
        onPress={() => onChange(null)}
        style={({ pressed }) => [styles.day, { opacity: pressed ? 0.75 : 1 }]}
      >
        <ThemedText kind="body" strong>
          {attendanceDayLabel(date, today)}
        </ThemedText>
        {isToday ? null : (
          <ThemedText kind="caption" tone="accent">
            Tap for today
          </ThemedText>
        )}
      </Pressable>
      <Step icon="chevron-forward" label="Next day" disabled={isToday} onPress={() => onChange(stepDate(date, 1, today))} />
    </View>
  );
}

/**
 * Disabled is tested before pressed, so an arrow that cannot be used stays at 0.35 and shows no
 * reaction to a touch.
 */
function Step({ icon, label, disabled = false, onPress }: { icon: IconName; label: string; disabled?: boolean; onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      repeats
      role="button"
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.step, { opacity: disabled ? 0.35 : pressed ? 0.75 : 1 }]}
    >
      <Icon name={icon} size={22} color={colors.accent} />
    </Pressable>
  );
}

/**
 * The arrows have a fixed width and the day takes the rest, so a longer date label does not move
 * them under the finger.
 */
const styles = StyleSheet.create({
  live: {
    minWidth: 44,
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: spacingTokens.xs,
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.md,
  },
  steps: { flexDirection: "row", alignItems: "center", borderWidth: 1, borderRadius: radiusTokens.md },
  step: { width: 52, minHeight: 52, alignItems: "center", justifyContent: "center" },
  day: { flex: 1, minHeight: 52, alignItems: "center", justifyContent: "center" },
});
