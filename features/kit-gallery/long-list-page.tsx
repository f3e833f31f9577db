/*
 * Builds ten thousand made-up members once, when the module loads, and shows them in a virtual
 * list. The list takes its rows from the fixed array, finds keys through the id and draws a row
 * with initial, name, number, end date and state. Everything derives from the index, so each load
 * gives the same rows and scrolling can be compared between runs.
 */
import { StyleSheet, View } from "react-native";
import { StatusChip } from "@/ui/blocks/status-chip";
import { VirtualList } from "@/ui/blocks/virtual-list";
import { formatDayShort } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type SampleMember = { id: string; name: string; number: string; state: "Active" | "Ends soon" | "Ended"; lastDate: string };

const FIRST_NAMES = ["Asha", "Ravi", "Meera", "Imran", "Divya", "Joseph", "Lakshmi", "Arjun", "Fatima", "Karthik"];
const LAST_NAMES = ["Rao", "Sharma", "Krishnamurthy", "D'Souza", "Khan", "Iyer", "Patel", "Nair"];
/**
 * The repeated entry weights the mix: three rows in five are active.
 */
const STATES = ["Active", "Active", "Active", "Ends soon", "Ended"] as const;

/**
 * Index 13 gives `member-13`, Imran Iyer, `M-00014`, "Ends soon" and `2031-02-14`. Names repeat
 * after 40 rows, since 40 is the first multiple of both 10 and 8, so a name cannot serve as a key.
 * Days stop at 28 so that every month has them.
 */
const MEMBERS: SampleMember[] = Array.from({ length: 10_000 }, (_, index) => ({
  id: `member-${index}`,
  name: `${FIRST_NAMES[index % FIRST_NAMES.length]} ${LAST_NAMES[index % LAST_NAMES.length]}`,
  number: `M-${String(index + 1).padStart(5, "0")}`,
  state: STATES[index % STATES.length]!,
  lastDate: `2031-${String((index % 12) + 1).padStart(2, "0")}-${String((index % 28) + 1).padStart(2, "0")}`,
}));

/** Ten thousand rows in the kind of list that shows a gym's members. */
export function LongListPage() {
  // The data and both functions live outside the component, so a new render hands the list the
  // same references.
  return <VirtualList data={MEMBERS} renderItem={renderMember} keyExtractor={idOf} maintainVisibleContentPosition={{ disabled: true }} testID="long-list" />;
}

function renderMember({ item }: { item: SampleMember }) {
  return <SampleMemberRow member={item} />;
}

function idOf(member: SampleMember): string {
  return member.id;
}

function SampleMemberRow({ member }: { member: SampleMember }) {
  const colors = useThemeColors();
  // What is left after the two tests is "Ended", which gets the neutral tone.
  const tone = member.state === "Active" ? "success" : member.state === "Ends soon" ? "warning" : "neutral";
  return (
    <Pressable
      role="button"
      aria-label={`${member.name}, ${member.number}, ${member.state}`}
      style={({ pressed }) => [styles.row, { borderBottomColor: colors.line, opacity: pressed ? 0.75 : 1 }]}
    >
      <View style={[styles.initials, { backgroundColor: colors.soft }]}>
        <ThemedText kind="label" tone="accent">
          {member.name.slice(0, 1)}
        </ThemedText>
      </View>
      <View style={styles.texts}>
        <ThemedText kind="heading" numberOfLines={1}>
          {member.name}
        </ThemedText>
        <Note text={`${member.number} · until ${formatDayShort(member.lastDate)}`} />
      </View>
      <StatusChip label={member.state} tone={tone} />
      <Icon name="chevron-forward" size={16} color={colors.muted} />
    </Pressable>
  );
}

/**
 * `texts` takes the width left over by the initials, chip and chevron, so a long name is cut to
 * its one line.
 */
const styles = StyleSheet.create({
  row: { minHeight: 72, flexDirection: "row", alignItems: "center", gap: spacingTokens.md, paddingHorizontal: spacingTokens.lg, borderBottomWidth: 1 },
  initials: { width: 40, height: 40, borderRadius: 20, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 2 },
});
