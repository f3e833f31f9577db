/*
 * Lists a member's access approvals in a panel, a row for each in the order given, or a note where
 * there are none. It loads nothing itself. Each row has the kind and status, the span from start
 * to expiry, and the status once more as a pill. Only "active" has the success tone; any other
 * status is neutral and shows as it was written.
 */
import { StyleSheet } from "react-native";
import type { LocalApproval } from "@/data/local/readers";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { formatDateTime } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";

/** Trials and the like, as the phone last heard of them. */
export function AccessApprovals({ approvals }: { approvals: readonly LocalApproval[] }) {
  return (
    <Panel title="Access approvals" info="Offline copy from the last sync.">
      {approvals.length === 0 ? <Note text="No access approval is recorded." /> : null}
      {approvals.map(({ id, kind, status, startsAt, expiresAt }) => (
        <WrapRow key={id}>
          <Share least={160} style={styles.words}>
            <ThemedText kind="label" strong>{`${kind} · ${status}`}</ThemedText>
            <ThemedText kind="caption" tone="muted">
              {[startsAt, expiresAt].map((instant) => formatDateTime(instant)).join(" → ")}
            </ThemedText>
          </Share>
          <Pill label={status} tone={status === "active" ? "success" : "neutral"} />
        </WrapRow>
      ))}
    </Panel>
  );
}

const styles = StyleSheet.create({
  words: { gap: 2 },
});
