/*
 * Lists the newest arrivals from the visits it is given, with a compact chip on those recorded
 * offline. It keeps no state, so a new read reaches it through its props alone.
 */
import { StyleSheet, View } from "react-native";
import { latestArrivals } from "@/features/attendance/attendance-rules";
import { Panel } from "@/ui/blocks/panel";
import { formatTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { OfflineVisitChip } from "./offline-visit-chip";
import type { AttendanceDayVisit } from "./use-arrivals";

export function LatestArrivals({ visits }: { visits: readonly AttendanceDayVisit[] }) {
  // Which visits appear, and in what order, is settled by latestArrivals. The line "Newest first."
  // below relies on that order, so a change there has to be matched here.
  const latest = latestArrivals(visits);
  return (
    <Panel title="Arrivals today" info="Offline arrivals keep the real tap time.">
      <ThemedText kind="label" tone="muted">
        {latest.length > 0 ? "Newest first." : "No one has checked in yet. New arrivals show up here."}
      </ThemedText>
      {latest.map(({ id, memberName, branchName, arrivedAt, recordedOffline, syncedAt }) => (
        <View key={id} style={styles.arrival}>
          <ThemedText kind="body" strong>
            {memberName}
          </ThemedText>
          <Note text={`${branchName} · ${formatTime(arrivedAt)}`} />
          {recordedOffline ? <OfflineVisitChip compact arrivedAt={arrivedAt} syncedAt={syncedAt} /> : null}
        </View>
      ))}
    </Panel>
  );
}

const styles = StyleSheet.create({ arrival: { gap: 2 } });
