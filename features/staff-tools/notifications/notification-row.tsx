/*
 * Draws one notification as a pressable row with its kind, age, title and text. The row keeps no
 * state: a press on an unread one calls the parent, and the row looks read once `readAt` comes
 * back filled. `describeKind` turns the kind sent by the server into a label and a tone for the
 * pill.
 */
import { StyleSheet } from "react-native";
import { formatNotificationAge, type StaffNotificationKind, staffNotificationKindMeta } from "@/features/frame/staff-notifications";
import { useNow } from "@/platform/page/clock";
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { type StatusTone, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type NotificationRowProps = {
  /**
   * `kind` is a plain string and not the known union, so that an unfamiliar one can still be
   * shown. `readAt` is null as long as the notification is unread.
   */
  notification: { kind: string; title: string; body: string; createdAt: string; readAt: string | null };
  disabled: boolean;
  onMarkRead: () => void;
};

/** A tap marks it read; it leads nowhere. */
export function NotificationRow({ notification: { kind, title, body, createdAt, readAt }, disabled, onMarkRead }: NotificationRowProps) {
  const colors = useThemeColors();
  const now = useNow();
  const { label, tone } = describeKind(kind);
  // Decides the second pill, the hint at the foot and whether a press does anything. A read row
  // has no handler and does not dim when pressed.
  const unread = readAt === null;
  return (
    <Pressable
      role="button"
      aria-label={`${label}: ${title}`}
      accessibilityHint={body}
      disabled={disabled}
      onPress={unread ? onMarkRead : undefined}
      style={({ pressed }) => [styles.row, { borderTopColor: colors.line, opacity: disabled || (pressed && unread) ? 0.6 : 1 }]}
    >
      <WrapRow align="center">
        <Pill label={label} tone={tone} />
        {unread ? <Pill label="Unread" tone="pending" /> : null}
        <Share>
          <ThemedText kind="caption" tone="muted" style={styles.age}>
            {formatNotificationAge(createdAt, now)}
          </ThemedText>
        </Share>
      </WrapRow>
      <ThemedText kind="body" strong>
        {title}
      </ThemedText>
      <ThemedText kind="body">{body}</ThemedText>
      {unread ? <Note kind="caption" text="Tap to mark read" /> : null}
    </Pressable>
  );
}

/** A newer server may send kinds that this application does not know. */
function describeKind(kind: string): { label: string; tone: StatusTone } {
  // Asks for an own property, because a plain lookup with a kind such as "constructor" would find
  // what every object inherits and take it for a known entry.
  const known = Object.hasOwn(staffNotificationKindMeta, kind) ? staffNotificationKindMeta[kind as StaffNotificationKind] : null;
  // The raw kind then serves as the label, so the row still says something about its origin.
  if (!known) return { label: kind, tone: "info" };
  // The table may name "accent", which is turned into "info" for the pill; the other tones pass
  // unchanged.
  return { label: known.label, tone: known.tone === "accent" ? "info" : known.tone };
}

/**
 * The padding gives the finger room above and below the words, and the negative margin takes part
 * of it back, so that the rows do not drift apart.
 */
const styles = StyleSheet.create({
  row: { minHeight: 44, gap: spacingTokens.xs, marginBottom: -spacingTokens.sm, paddingVertical: spacingTokens.md, borderTopWidth: StyleSheet.hairlineWidth },
  age: { textAlign: "right" },
});
