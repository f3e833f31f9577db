/*
 * Draws a round bell button that leads to the notifications screen, with a small count on its
 * corner when there is one to show. Role and gym are first reduced to one gym id or null; that id
 * feeds the unread hook, whose result is turned into the badge text. A null id ends in drawing
 * nothing.
 */
import { useRouter } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { fixedTextSize } from "@/platform/page/fixed-text-size";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import type { StaffRole } from "./role-rights";
import { canSeeStaffNotifications, staffNotificationBadgeText } from "./staff-notifications";
import { useUnreadNotifications } from "./use-unread-notifications";

type NotificationBellProps = {
  businessId: string | null | undefined;
  role: StaffRole | null | undefined;
};

/** The number of unread notifications of the gym, and the way to them, for owners and admins. */
export function NotificationBell({ businessId, role }: NotificationBellProps) {
  const colors = useThemeColors();
  const router = useRouter();
  // Null covers both a role without the right and a gym not known yet, so the later steps need
  // just one check.
  const gymId = canSeeStaffNotifications(role) && businessId ? businessId : null;
  const badge = staffNotificationBadgeText(useUnreadNotifications(gymId));
  // This return has to stay below the hooks: React needs the same hooks in the same order when the
  // role or gym arrives later.
  if (gymId === null) return null;
  return (
    <Pressable
      role="button"
      aria-label={badge ? `Notifications, ${badge} unread` : "Notifications"}
      accessibilityHint="Opens the staff notification inbox"
      onPress={() => router.navigate("/staff/live/(tabs)/more/notifications")}
      style={({ pressed }) => [styles.bell, { backgroundColor: colors.panel, borderColor: colors.line, opacity: pressed ? 0.7 : 1 }]}
    >
      <Icon name="notifications-outline" size={22} color={colors.text} />
      {badge ? (
        <View style={[styles.badge, { backgroundColor: colors.accent }]}>
          <Text maxFontSizeMultiplier={1.3} style={[styles.count, fixedTextSize, { color: colors.onPrimary }]}>
            {badge}
          </Text>
        </View>
      ) : null}
    </Pressable>
  );
}

/**
 * A radius of 22 on a 44 square makes a circle; the badge has minimum sizes, so longer text widens
 * it into a pill.
 */
const styles = StyleSheet.create({
  bell: { width: 44, height: 44, borderRadius: 22, borderWidth: 1, alignItems: "center", justifyContent: "center" },
  badge: {
    position: "absolute",
    top: -4,
    right: -4,
    minWidth: 20,
    minHeight: 20,
    borderRadius: 10,
    paddingHorizontal: 5,
    alignItems: "center",
    justifyContent: "center",
  },
  count: { fontFamily: fontFamilies.bold, fontSize: 11 },
});
