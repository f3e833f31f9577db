/*
 * Offers two shortcuts for an active member, check-in and payment, each of which pushes a staff
 * route with the gym and member in its parameters. Both are drawn by one button component, which
 * differs by its `primary` flag.
 */
import { useRouter } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import type { LocalMember } from "@/data/local/readers";
import { FocusPressable } from "@/ui/focus-ring";
import { Icon, type IconName } from "@/ui/icon";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { radiusTokens, spacingTokens } from "@/ui/tokens";

type MemberActionsProps = { businessId: string; member: LocalMember };

/** What the desk does with the member; an archived one can do nothing here. */
export function MemberActions({ businessId, member: { id: memberId, displayName, memberNumber, status } }: MemberActionsProps) {
  const router = useRouter();
  // Stands after the router hook, so that the hook runs in every render whatever the status.
  if (status !== "active") return null;
  // `memberId` fills the bracketed segment of the path; `businessId` travels as a query parameter.
  const checkIn = () => router.push({ pathname: "/staff/live/members/check-in/[memberId]", params: { businessId, memberId } });
  // Empty parts drop out before joining: "Asha Rao" with number 1042 gives "Asha Rao · #1042", and
  // without a number just "Asha Rao", with no stray dot.
  const memberLabel = [displayName, memberNumber && `#${memberNumber}`].filter(Boolean).join(" · ");
  const pay = () => router.push({ pathname: "/staff/live/payments/record", params: { businessId, memberId, memberLabel } });
  return (
    <View style={styles.row}>
      <QuickAction primary icon="log-in-outline" label="Check in" onPress={checkIn} />
      <QuickAction icon="card-outline" label="Payment" onPress={pay} />
    </View>
  );
}

type QuickActionProps = { icon: IconName; label: string; onPress: () => void; primary?: boolean };

function QuickAction({ icon, label, onPress, primary = false }: QuickActionProps) {
  const colors = useThemeColors();
  // Both faces set a border colour, because the shared style draws a border of 1 for either; the
  // primary one hides it in its own fill.
  const face = primary ? { backgroundColor: colors.primary, borderColor: colors.primary } : { backgroundColor: colors.panel, borderColor: colors.line };
  return (
    <FocusPressable role="button" aria-label={label} onPress={onPress} style={({ pressed }) => [styles.action, face, pressed && styles.pressed]}>
      <Icon name={icon} size={22} color={primary ? colors.onPrimary : colors.accent} />
      <Text numberOfLines={1} style={[styles.label, { color: primary ? colors.onPrimary : colors.text }]}>
        {label}
      </Text>
    </FocusPressable>
  );
}

/**
 * `flexGrow` shares the row's width between the buttons, and `flexWrap` moves one to the next line
 * when they no longer fit. The heights are minimums, so larger text can stretch a button.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm },
  action: {
    flexGrow: 1,
    minWidth: 72,
    minHeight: 64,
    alignItems: "center",
    justifyContent: "center",
    gap: spacingTokens.xs,
    padding: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: radiusTokens.md,
  },
  pressed: { opacity: 0.7 },
  label: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.label },
});
