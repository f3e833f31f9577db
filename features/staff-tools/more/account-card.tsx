/*
 * Shows the signed-in person, with the role and the gym as chips below. It keeps no state and
 * loads nothing: the values come in as props, and the label helpers turn them into initials, a
 * readable role and a gym name. Missing values therefore end in a wording of their own and not in
 * a gap.
 */
import { StyleSheet, View } from "react-native";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { cardStyle } from "@/ui/blocks/panel";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { accountGymLabel, accountInitials, staffRoleLabel } from "./account-labels";

/**
 * With both name and e-mail, the name is the heading and the address a note below. With the
 * address alone, it moves up to the heading and is not repeated; with neither, the heading reads
 * "Staff account".
 */
type AccountCardProps = { name?: string | null; email?: string | null; role?: string | null; gymName?: string | null };

/**
 * Without a role the first chip reads "Staff", and without a gym the second reads "No gym
 * selected".
 */
export function AccountCard({ name, email, role, gymName }: AccountCardProps) {
  const colors = useThemeColors();
  return (
    <View style={cardStyle(colors)}>
      <WrapRow align="center" gap={spacingTokens.md} rowGap={spacingTokens.sm}>
        {/* The name beside it says the same to a screen reader. */}
        <View aria-hidden style={[styles.avatar, { backgroundColor: colors.soft }]}>
          <ThemedText kind="heading" tone="accent" allowFontScaling={false} style={fixedTextSize}>
            {accountInitials(name, email)}
          </ThemedText>
        </View>
        <Share least={160} style={styles.texts}>
          <ThemedText kind="heading">{name || email || "Staff account"}</ThemedText>
          {name && email ? <Note text={email} /> : null}
        </Share>
      </WrapRow>
      <WrapRow>
        <View style={[styles.chip, { backgroundColor: colors.soft }]}>
          <ThemedText kind="caption" strong tone="accent">
            {staffRoleLabel(role)}
          </ThemedText>
        </View>
        <View style={[styles.chip, { backgroundColor: colors.raised }]}>
          <Icon name="business-outline" size={14} color={colors.muted} />
          <ThemedText kind="caption" tone="muted" style={styles.gym}>
            {accountGymLabel(gymName)}
          </ThemedText>
        </View>
      </WrapRow>
    </View>
  );
}

/**
 * The avatar is a circle of fixed size, 26 being half of 52, which is why the initials inside do
 * not grow with the text setting. `gym` may shrink below its natural width, so a long name wraps
 * inside its chip beside the icon.
 */
const styles = StyleSheet.create({
  avatar: { width: 52, height: 52, borderRadius: 26, alignItems: "center", justifyContent: "center" },
  texts: { gap: 2 },
  chip: {
    maxWidth: "100%",
    flexDirection: "row",
    alignItems: "center",
    gap: 6,
    borderRadius: radiusTokens.lg,
    paddingHorizontal: 10,
    paddingVertical: 4,
  },
  gym: { flexShrink: 1, minWidth: 0 },
});
