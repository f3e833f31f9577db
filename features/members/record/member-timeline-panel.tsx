/*
 * Draws the member's history as a vertical track of coloured dots, each beside a title, a day and
 * a line of detail. `memberTimeline` picks, orders and words the items from the facts in the
 * props; this component adds the colours and the connecting line. It keeps no state.
 */
import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { type ThemeColors, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { memberTimeline, type TimelineFacts, type TimelineItem } from "./member-timeline";

/** The latest events of all kinds in one list. */
export function MemberTimelinePanel(facts: TimelineFacts) {
  // Has to stay above the early return: a hook skipped while the history is empty would change the
  // order of hooks once the first item arrives.
  const colors = useThemeColors();
  const items = memberTimeline(facts);
  if (items.length === 0) return null;
  return (
    <Panel title="History">
      <View>
        {items.map(({ id, kind, title, meta, day }, index) => (
          <View key={id} style={styles.item}>
            <View style={styles.track}>
              <View style={[styles.dot, { backgroundColor: colors[dotColors[kind]] }]} />
              {index < items.length - 1 ? <View style={[styles.line, { backgroundColor: colors.line }]} /> : null}
            </View>
            <View style={styles.words}>
              <WrapRow align="center" rowGap={0}>
                <Share>
                  <ThemedText kind="label" strong>
                    {title}
                  </ThemedText>
                </Share>
                <Note kind="caption" text={day} />
              </WrapRow>
              <Note kind="caption" text={meta} />
            </View>
          </View>
        ))}
      </View>
    </Panel>
  );
}

/**
 * Holds names of theme colours, looked up at render so that the dots follow the theme. The
 * `Record` type makes a new kind without a colour a type error.
 */
const dotColors: Record<TimelineItem["kind"], keyof ThemeColors> = { payment: "success", note: "warning", period: "accent", visit: "muted" };

/**
 * The space between items is padding inside `words`, not a gap between rows. It makes the row
 * taller, and the line, with `flex: 1`, stretches through it towards the next dot.
 */
const styles = StyleSheet.create({
  item: { flexDirection: "row", gap: spacingTokens.sm },
  track: { width: 10, alignItems: "center", paddingTop: 5 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  line: { flex: 1, width: 1, marginTop: 3 },
  words: { flex: 1, paddingBottom: spacingTokens.md },
});
