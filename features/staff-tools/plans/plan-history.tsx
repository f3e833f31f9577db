/*
 * Loads the past prices of one plan and lists them. The hook at the end fetches and sorts the
 * entries, the component turns its status into a short note or the rows, and each row words one
 * revision. Nothing is fetched until the component is mounted, so whoever shows it decides when
 * the read happens.
 */
import { StyleSheet, View } from "react-native";
import { gymApi } from "@/api/gym-api";
import { useAsync } from "@/ui/loading/use-async";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { formatPriceMinor, type PlanRevision, sortHistory } from "./membership-plan-rules";

/**
 * `showsReason` affects the display only: the request is the same either way, and the rows leave
 * the reason out.
 */
type PlanHistoryProps = { businessId: string; planId: string; showsReason: boolean };

/** Read once, each time it is opened. */
export function PlanHistory({ businessId, planId, showsReason }: PlanHistoryProps) {
  const history = usePlanHistory(businessId, planId);
  if (history.status === "loading") return <HistoryNote text="Loading price history…" />;
  // Whatever is neither loading nor ready is told as a failure. The checks must stay in this
  // order, as `data` is read only after the status is known to be ready.
  if (history.status !== "ready") return <HistoryNote text="Price history could not be loaded." />;
  if (history.data.length === 0) return <HistoryNote text="No revision is recorded yet." />;
  return (
    <View style={styles.rows}>
      {history.data.map((revision) => (
        <HistoryRow key={revision.id} revision={revision} showsReason={showsReason} />
      ))}
    </View>
  );
}

/**
 * The polite live region lets a screen reader announce the text without interrupting.
 */
function HistoryNote({ text }: { text: string }) {
  return (
    <ThemedText kind="caption" tone="muted" aria-live="polite">
      {text}
    </ThemedText>
  );
}

/**
 * Each price is formatted in the currency of its own revision, so older rows stay correct after
 * the gym changes its currency. An empty reason adds no separator.
 */
function HistoryRow({ revision: { priceMinor, currency, offered, createdAt, reason }, showsReason }: { revision: PlanRevision; showsReason: boolean }) {
  return (
    <View>
      <ThemedText kind="label" strong>{`${formatPriceMinor(priceMinor, currency)}${offered ? "" : " · not offered"}`}</ThemedText>
      <Note kind="caption" text={`${formatDateTime(createdAt)}${showsReason && reason ? ` · ${reason}` : ""}`} />
    </View>
  );
}

const styles = StyleSheet.create({ rows: { gap: spacingTokens.sm } });

/** The prices that a plan has had, the newest first. */
function usePlanHistory(businessId: string, planId: string) {
  // Sorting is part of the load, so rendering again does not repeat it. Both ids are listed
  // because the request depends on them.
  return useAsync(async () => sortHistory((await gymApi(businessId).membershipPlans.planHistory({ planId })).entries), [businessId, planId]);
}
