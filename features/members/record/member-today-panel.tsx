import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { formatTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { MemberEntitlement, MemberRecord } from "./member-record";
import { decideEntry, decidePresence, footingNote, type TodayFigure } from "./member-today";

type MemberTodayPanelProps = {
  entitlement: MemberEntitlement | null;
  /** Keeps the place of the last line while the server is being asked. */
  isAwaited?: boolean;
  /** The gym's business date, and its zone. */
  today: string;
  timezone: string;
  visits: MemberRecord["visits"];
};

/** Whether the member is here, and whether the member may enter. */
export function MemberTodayPanel({ entitlement, isAwaited = false, today, timezone, visits }: MemberTodayPanelProps) {
  const colors = useThemeColors();
  const { arrivedAt, ...presence } = decidePresence(visits, today, timezone);
  const footing = footingNote(entitlement, timezone);
  return (
    <Panel title="Today at this gym">
      <View style={styles.tiles}>
        <Tile {...presence} value={formatTime(arrivedAt)} />
        <View style={[styles.line, { backgroundColor: colors.line }]} />
        <Tile {...decideEntry(entitlement)} />
      </View>
      {footing || isAwaited ? <Note text={footing || " "} /> : null}
    </Panel>
  );
}

function Tile({ value, caption, tone }: TodayFigure) {
  return (
    <View style={styles.tile}>
      <ThemedText kind="heading" tone={tone}>
        {value}
      </ThemedText>
      <Note kind="caption" text={caption} />
    </View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: "row", gap: spacingTokens.md },
  tile: { flex: 1, gap: spacingTokens.xs },
  line: { width: 1 },
});
