/*
 * Shows two figures side by side, when the member arrived and whether they may enter, with a line
 * beneath on how long access holds. The decisions come from `decidePresence`, `decideEntry` and
 * `footingNote`; this component formats the arrival time and lays out the tiles. The two figures
 * are independent: a member can be in the gym while entry is not confirmed.
 */
import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { MemberEntitlement, MemberRecord } from "./member-record";
import { decideEntry, decidePresence, footingNote, type TodayFigure } from "./member-today";

type MemberTodayPanelProps = {
  /**
   * Null while nothing is known; the entry tile then says so instead of refusing.
   */
  entitlement: MemberEntitlement | null;
  memberStatus: MemberRecord["member"]["status"];
  /** Keeps the place of the last line while the server is being asked. */
  isAwaited?: boolean;
  /** The gym's business date, and its zone. */
  today: string;
  timezone: string;
  visits: MemberRecord["visits"];
};

/** Whether the member is here, and whether the member may enter. */
export function MemberTodayPanel({ entitlement, memberStatus, isAwaited = false, today, timezone, visits }: MemberTodayPanelProps) {
  const colors = useThemeColors();
  const isLargeText = useIsLargeText();
  // `arrivedAt` is taken out because a tile wants a formatted `value`; caption and tone pass on
  // unchanged.
  const { arrivedAt, ...presence } = decidePresence(visits, today, timezone);
  const footing = footingNote(entitlement);
  // While the answer is awaited a single space stands in for the footing, so that the tiles and
  // the panels below do not shift when the text arrives. With neither text nor wait, the line is
  // left out.
  return (
    <Panel title="Today at this gym">
      <WrapRow gap={spacingTokens.md}>
        <Tile {...presence} value={formatTime(arrivedAt)} />
        {isLargeText ? null : <View style={[styles.line, { backgroundColor: colors.line }]} />}
        <Tile {...decideEntry(entitlement, memberStatus)} />
      </WrapRow>
      {footing || isAwaited ? <Note text={footing || " "} /> : null}
    </Panel>
  );
}

function Tile({ value, caption, tone }: TodayFigure) {
  return (
    <Share least="40%" style={styles.tile}>
      <ThemedText kind="heading" tone={tone}>
        {value}
      </ThemedText>
      <Note kind="caption" text={caption} />
    </Share>
  );
}

const styles = StyleSheet.create({
  tile: { gap: spacingTokens.xs },
  line: { width: 1 },
});
