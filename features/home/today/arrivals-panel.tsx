/*
 * Shows a day's arrivals at one branch: a line with branch, day and count, a refresh button, and
 * either a note or a scrolling list. Visits marked invalid are dropped first, and the rest pass
 * through the function that useWaitingCheckOuts returns; the count, the empty note and the list's
 * height all follow from that one result. Rows hand their height back through onHeight, which
 * sizes the list around them. Fetching again is left to the caller through onRefresh.
 */
import { useRouter } from "expo-router";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { withoutInvalid } from "@/features/attendance/attendance-rules";
import { useWaitingCheckOuts } from "@/features/attendance/check-out/use-waiting-check-outs";
import { useBusinessToday } from "@/features/frame/use-business-today";
import { Panel } from "@/ui/blocks/panel";
import { VirtualList } from "@/ui/blocks/virtual-list";
import { formatDayShort } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { ArrivalRow } from "./arrival-row";
import type { Arrivals } from "./use-branch-day";

type ArrivalsPanelProps = { accountId: string | null; businessId: string; branchName: string; arrivals: Arrivals; onRefresh: () => void };

/**
 * At the first row height of 60, seven rows fill it exactly (7 × 60 = 420), and from the eighth on
 * the list scrolls.
 */
const LARGEST_HEIGHT = 420;

/** The list scrolls by itself inside the tab and draws only the rows in view, so it needs a real height. */
export function ArrivalsPanel({ accountId, businessId, branchName, arrivals, onRefresh }: ArrivalsPanelProps) {
  const colors = useThemeColors();
  const router = useRouter();
  // A first guess that holds until a row calls onHeight. One number stands for all rows, so the
  // height reported last is multiplied by the count: three rows at 60 give a list of 180.
  const [rowHeight, setRowHeight] = useState(60);
  // Goes to the list as extraData besides going to the rows, since a list may otherwise keep rows
  // whose visit did not change when the text size does.
  const isLargeText = useIsLargeText();
  const { date, timezone } = arrivals;
  // The hook returns a function, which is called at once with the visits that remain. Filtering
  // has to come first, or an invalid visit would be counted in the head line.
  const visits = useWaitingCheckOuts(accountId, businessId, arrivals)(withoutInvalid(arrivals.visits));
  // Past the gym's midnight the day before stands there for a moment.
  const day = date.slice(0, 10) === useBusinessToday(timezone) ? "today" : formatDayShort(date);
  // The router fills [memberId] from the params; businessId has no place in the path and travels
  // as a query parameter.
  const openMember = (memberId: string) => router.push({ pathname: "/staff/live/members/[memberId]", params: { businessId, memberId } });
  return (
    <Panel title="Arrivals">
      <View style={styles.head}>
        <ThemedText kind="label" tone="muted" style={styles.fact}>
          {`${branchName} · ${day} · ${visits.length} ${visits.length === 1 ? "arrival" : "arrivals"}`}
        </ThemedText>
        <Pressable
          role="button"
          aria-label="Refresh arrivals"
          accessibilityHint="Fetches today's arrivals again"
          onPress={onRefresh}
          style={({ pressed }) => [styles.refresh, pressed && styles.pressed]}
        >
          <Icon name="refresh" size={18} color={colors.accent} />
        </Pressable>
      </View>
      {visits.length === 0 ? (
        <Note text={`No arrivals yet today at ${branchName}.`} />
      ) : (
        <VirtualList
          data={visits}
          keyExtractor={({ id }) => id}
          extraData={isLargeText}
          renderItem={({ item }) => <ArrivalRow visit={item} timeZone={timezone} isLargeText={isLargeText} onPress={openMember} onHeight={setRowHeight} />}
          nestedScrollEnabled
          style={{ height: Math.min(LARGEST_HEIGHT, visits.length * rowHeight) }}
        />
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: "row", alignItems: "center", gap: spacingTokens.sm },
  fact: { flex: 1 },
  // Larger than its place in the line, to be hit by a thumb.
  refresh: { width: 44, height: 44, margin: -10, alignItems: "center", justifyContent: "center" },
  pressed: { opacity: 0.6 },
});
