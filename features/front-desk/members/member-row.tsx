/*
 * Draws one member as a row that can be pressed, with the message action beside it where that is
 * allowed. The texts and the date's tone come from memberRowFacts; the row keeps no state of its
 * own and hands presses to its callbacks. The action stands outside the Pressable, so that it is a
 * target of its own and not part of the button that opens the member.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import type { LocalMember } from "@/data/local/readers";
import { COMPACT_TRIGGER_WIDTH, MessageOnWhatsapp } from "@/features/members/messages/message-on-whatsapp";
import { MemberPhotoAvatar } from "@/features/members/photos/member-avatar";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { memberRowFacts } from "./member-row-facts";

type MemberRowProps = {
  member: LocalMember;
  businessId: string;
  /** Staff who may write to members have the action at the row's end. */
  canMessage: boolean;
  /** A row of an earlier search: it can be read but no longer opened. */
  isOutdated: boolean;
  /** Then the name takes the lines it needs, and the date stands below it. */
  isLargeText: boolean;
  /**
   * Goes to the avatar as its refreshKey. As a prop of a memoised row, a new value also gets the
   * row drawn again.
   */
  photoVersion: number;
  /**
   * Takes the id, so that one function can serve all rows and stay the same prop for memo.
   */
  onOpen: (memberId: string) => void;
  onPressIn: () => void;
  onPressOut: () => void;
};

/**
 * memo skips the drawing while each prop is the same as before. That needs stable callbacks from
 * the parent, and a new member object for a change: one altered in place would go unnoticed.
 */
export const MemberRow = memo(function MemberRow(props: MemberRowProps) {
  const { member, businessId, canMessage, isOutdated, isLargeText, photoVersion, onOpen, onPressIn, onPressOut } = props;
  const colors = useThemeColors();
  // detail is empty for a member with neither number nor plan; its line is then left out, and the
  // gap above it too.
  const { detail, caption, date, dateTone, spoken } = memberRowFacts(member);
  const { id, displayName } = member;
  // With the right to message, a member without a phone gets an empty view as wide as the action,
  // so that the dates line up from row to row. The key on the action makes it start afresh if this
  // row is given another member.
  return (
    <View style={[styles.row, { borderColor: colors.line }, isOutdated && styles.outdated]}>
      <Pressable
        role="button"
        aria-label={spoken}
        accessibilityHint="Opens live member details"
        disabled={isOutdated}
        onPress={() => onOpen(id)}
        onPressIn={onPressIn}
        onPressOut={onPressOut}
        style={({ pressed }) => [styles.member, pressed && { backgroundColor: colors.soft }]}
      >
        <MemberPhotoAvatar businessId={businessId} memberId={id} name={displayName} size={40} refreshKey={photoVersion} />
        <View style={isLargeText ? styles.wordsInLines : styles.words}>
          <View style={isLargeText ? styles.lines : styles.who}>
            <ThemedText kind="row" numberOfLines={isLargeText ? undefined : 1}>
              {displayName}
            </ThemedText>
            {detail ? (
              <ThemedText kind="caption" tone="muted" numberOfLines={isLargeText ? undefined : 1}>
                {detail}
              </ThemedText>
            ) : null}
          </View>
          <WrapRow align={isLargeText ? "baseline" : "flex-end"} rowGap={isLargeText ? 0 : 2} style={!isLargeText && styles.when}>
            <ThemedText kind="label" strong tone={dateTone}>
              {date}
            </ThemedText>
            <Note kind="caption" text={caption} />
          </WrapRow>
        </View>
      </Pressable>
      {canMessage && member.phone ? (
        <MessageOnWhatsapp key={id} compact phone={member.phone} memberName={displayName} businessId={businessId} memberId={id} />
      ) : null}
      {canMessage && !member.phone ? <View style={styles.noAction} /> : null}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", borderBottomWidth: 1 },
  outdated: { opacity: 0.5 },
  member: { flex: 1, minHeight: 60, flexDirection: "row", alignItems: "center", gap: spacingTokens.md, paddingVertical: spacingTokens.sm },
  words: { flex: 1, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm },
  wordsInLines: { flex: 1, gap: 2 },
  who: { flex: 1, gap: 2 },
  lines: { gap: 2 },
  when: { flexDirection: "column" },
  noAction: { width: COMPACT_TRIGGER_WIDTH },
});
