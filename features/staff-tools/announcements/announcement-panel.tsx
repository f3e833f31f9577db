/*
 * Draws one announcement as a panel: its status and time, its text, caption lines on its reach,
 * and a cancel action while it is scheduled. The wording comes from the functions in
 * announcement-rules; the panel decides which facts suit the status. It holds no state: the caller
 * says whether cancelling is allowed or under way, and does the work in onCancel.
 */
import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { InlineAction } from "@/ui/forms/inline-action";
import { formatDateTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import type { StatusTone } from "@/ui/theme/theme";
import { type Announcement, audienceLabel, channelSummary, readReceiptLabel, recipientsLabel, statusLabels } from "./announcement-rules";

type AnnouncementPanelProps = {
  announcement: Announcement;
  /**
   * Without it the action is left out altogether, whereas disabled keeps it in view but inert.
   */
  canCancel: boolean;
  /**
   * True for this announcement's own cancel, and changes the wording only; disabled also covers a
   * cancel of another one in the list.
   */
  isCancelling: boolean;
  disabled: boolean;
  onCancel: () => void;
};

/**
 * The Record type makes the compiler ask for a tone as soon as a status is added.
 */
const TONES: Record<Announcement["status"], StatusTone> = { sent: "success", scheduled: "warning", cancelled: "neutral" };

export function AnnouncementPanel({ announcement, canCancel, isCancelling, disabled, onCancel }: AnnouncementPanelProps) {
  const { title, body, status, important, scheduledAt, resolvedAt, createdAt, recipientCount, readCount, senderName, delivery } = announcement;
  const isCancelled = status === "cancelled";
  // Empty parts are filtered out before the joining, so no stray separator is left: a cancelled
  // announcement without a sender shows its audience label alone.
  const reach = [audienceLabel(announcement), isCancelled ? null : recipientsLabel(recipientCount), senderName && `by ${senderName}`];
  // Nobody gets what was cancelled: there is nothing to count.
  const counts = isCancelled
    ? []
    : [`${channelSummary("Push", delivery.push)} · ${channelSummary("Email", delivery.email)}`, readReceiptLabel(readCount, recipientCount)];
  // A scheduled announcement shows the time it is due; the others show resolvedAt, or createdAt
  // where that is null.
  return (
    <Panel title={title}>
      <WrapRow align="center">
        <Pill label={statusLabels[status]} tone={TONES[status]} />
        {important ? <Pill label="Important" tone="pending" /> : null}
        <Share>
          <ThemedText kind="caption" tone="muted" style={styles.time}>
            {formatDateTime(status === "scheduled" ? scheduledAt : (resolvedAt ?? createdAt), null)}
          </ThemedText>
        </Share>
      </WrapRow>
      <ThemedText kind="body">{body}</ThemedText>
      {[reach.filter(Boolean).join(" · "), ...counts].map((line) => (
        <ThemedText key={line} kind="caption" tone="muted">
          {line}
        </ThemedText>
      ))}
      {status === "scheduled" && canCancel ? (
        <View style={styles.action}>
          <InlineAction
            label={isCancelling ? "Cancelling…" : "Cancel this announcement"}
            spokenLabel={isCancelling ? undefined : `Cancel this announcement: ${title}`}
            disabled={disabled}
            onPress={onCancel}
          />
        </View>
      ) : null}
    </Panel>
  );
}

const styles = StyleSheet.create({
  time: { textAlign: "right" },
  action: { alignItems: "flex-start" },
});
