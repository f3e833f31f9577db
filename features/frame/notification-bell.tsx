import Ionicons from "@expo/vector-icons/Ionicons";
import { useFocusEffect, useRouter } from "expo-router";
import { useCallback, useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { FocusPressable } from "@/ui/theme/focus-ring";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import type { StaffRole } from "./role-tables";
import { canSeeStaffNotifications, staffNotificationBadgeText } from "./staff-notifications";

type NotificationBellProps = {
  businessId: string | null | undefined;
  role: StaffRole | null | undefined;
};

/** The number of unread notifications of the gym, and the way to them, for owners and admins. */
export function NotificationBell({ businessId, role }: NotificationBellProps) {
  const colors = useThemeColors();
  const router = useRouter();
  const gymId = canSeeStaffNotifications(role) && businessId ? businessId : null;
  const badge = staffNotificationBadgeText(useUnreadCount(gymId));
  if (gymId === null) return null;
  return (
    <FocusPressable
      role="button"
      aria-label={badge ? `Notifications, ${badge} unread` : "Notifications"}
      accessibilityHint="Opens the staff notification inbox"
      onPress={() => router.push("/staff/live/(tabs)/more/notifications")}
      style={({ pressed }) => [styles.bell, { backgroundColor: colors.panel, borderColor: colors.line, opacity: pressed ? 0.7 : 1 }]}
    >
      <Ionicons name="notifications-outline" size={22} color={colors.text} />
      {badge ? (
        <View style={[styles.badge, { backgroundColor: colors.accent }]}>
          <Text maxFontSizeMultiplier={1.3} style={[styles.count, { color: colors.onPrimary }]}>
            {badge}
          </Text>
        </View>
      ) : null}
    </FocusPressable>
  );
}

/** Read each time the screen comes to the front; a failed read keeps the last count. */
function useUnreadCount(businessId: string | null): number {
  const [count, setCount] = useState(0);
  useFocusEffect(
    useCallback(() => {
      if (businessId === null) return;
      let current = true;
      void readApiOutcome(() => gymApi(businessId).staffNotifications.unread()).then((answer) => {
        if (current && answer.ok) setCount(answer.data.unread);
      });
      return () => {
        current = false;
      };
    }, [businessId]),
  );
  return count;
}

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
