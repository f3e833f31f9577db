/*
 * Draws one person as a single pressable row: avatar initials, name, role, home branch and a short
 * permission summary. The same facts are given to assistive technology, because the button's label
 * holds only the name. At normal text size the name and branch are limited to one line and the
 * summary to two; enlarged text has no limit.
 */
import { useId } from "react";
import { StyleSheet, View } from "react-native";
import { assignmentPermissionGroups, homeBranchLabel, type TeamAssignment, teamRoleLabel } from "@/features/team/model/permission-model";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { Pill } from "@/ui/blocks/status-chip";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { rosterInitials } from "./roster-rules";

type StaffRowProps = {
  assignment: TeamAssignment;
  /** Enlarged texts take the lines they need. */
  isLargeText: boolean;
  onPress: () => void;
};

/** One person of the roster, with what they may do in short. */
export function StaffRow({ assignment, isLargeText, onPress }: StaffRowProps) {
  const colors = useThemeColors();
  // Links the button to the block of texts that describes it. The id has to differ between rows,
  // or a description could point at another person's texts.
  const textsId = useId();
  const { displayName, role, status, endReason } = assignment;
  // Adds the "Ended" pill and the same word in the hint. For anyone else the hint's list holds an
  // empty string there, which is filtered out so that no stray full stop is read.
  const ended = status === "ended";
  const branch = homeBranchLabel(assignment);
  const permissions = permissionLine(assignment);
  // The reason is added only for somebody who has ended and has one, as in "No permissions yet ·
  // Moved away". Without a reason the pill alone shows that the person has left.
  const summary = ended && endReason ? `${permissions} · ${endReason}` : permissions;
  return (
    <Pressable
      role="button"
      aria-label={`Open ${displayName}`}
      // A browser reads the texts themselves, phones this hint.
      {...{ "aria-describedby": textsId }}
      accessibilityHint={[teamRoleLabel(role), ended ? "Ended" : "", branch, summary].filter(Boolean).join(". ")}
      onPress={onPress}
      style={({ pressed }) => [styles.row, { borderColor: colors.line, opacity: pressed ? 0.7 : 1 }]}
    >
      <View aria-hidden style={[styles.avatar, { backgroundColor: colors.soft }]}>
        <ThemedText kind="label" strong tone="accent" allowFontScaling={false} style={fixedTextSize}>
          {rosterInitials(displayName)}
        </ThemedText>
      </View>
      <View nativeID={textsId} style={styles.texts}>
        <WrapRow align="center" rowGap={2}>
          <ThemedText kind="label" strong numberOfLines={isLargeText ? undefined : 1} style={styles.name}>
            {displayName}
          </ThemedText>
          <Pill label={teamRoleLabel(role)} tone="info" />
          {ended ? <Pill label="Ended" tone="neutral" /> : null}
        </WrapRow>
        <ThemedText kind="caption" tone="muted" numberOfLines={isLargeText ? undefined : 1}>
          {branch}
        </ThemedText>
        <ThemedText kind="caption" tone="muted" numberOfLines={isLargeText ? undefined : 2}>
          {summary}
        </ThemedText>
      </View>
      <Icon name="chevron-forward" size={18} color={colors.muted} />
    </Pressable>
  );
}

/**
 * Joins the summaries of all permission groups into one line with dots between them, and gives a
 * fixed text when there are no groups, so the line is not left blank.
 */
function permissionLine(assignment: TeamAssignment): string {
  const groups = assignmentPermissionGroups(assignment);
  return groups.length === 0 ? "No permissions yet" : groups.map(({ summary }) => summary).join(" · ");
}

/**
 * Width and height of the avatar; half of it, 20, is the radius that makes it a circle. As this
 * size is fixed, the initials inside are kept from growing with the text scale.
 */
const AVATAR = 40;

/**
 * The text block takes the width left between avatar and arrow, and the name may not grow wider
 * than its row, so a long name is shortened or wrapped instead of pushing the arrow out.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    marginBottom: -spacingTokens.sm,
    paddingVertical: spacingTokens.md,
  },
  avatar: { width: AVATAR, height: AVATAR, borderRadius: AVATAR / 2, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 2 },
  name: { maxWidth: "100%" },
});
