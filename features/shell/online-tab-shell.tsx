import { useLocalSearchParams } from "expo-router";
import { type ReactNode, useEffect } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { staffApi } from "@/auth/staff-api";
import { resolveBusinessId, setSelectedBusinessId } from "@/data/live/selected-gym";
import { OnlineGate } from "@/ui/online-gate";
import { useOnlineQuery } from "@/ui/online-query";
import { ScreenRefreshProvider } from "@/ui/screen-refresh";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { spacingTokens } from "@/ui/tokens";
import type { StaffRole } from "./role-tables";
import { RouteScopeGuard } from "./sync/route-scope-guard";

export type OnlineTabContext = {
  businessId: string;
  businessName: string;
  role: StaffRole;
  accountId: string;
};

type OnlineTabShellProps = {
  title: string;
  intro: string;
  /** Draws the screen's content once account and gym are settled. */
  children: (context: OnlineTabContext) => ReactNode;
};

/** The frame of every screen that needs the network and works for one gym. */
export function OnlineTabShell({ title, intro, children }: OnlineTabShellProps) {
  const colors = useThemeColors();
  const account = useOnlineQuery(async () => {
    if (!staffApi) throw new Error("Live staff sign-in is unavailable in this build.");
    return staffApi.base.me();
  }, []);
  return (
    <SafeAreaView edges={["top", "bottom"]} style={[styles.screen, { backgroundColor: colors.background }]}>
      <ScreenRefreshProvider>
        <ScrollView contentContainerStyle={styles.column}>
          <ThemedText role="heading" style={styles.title}>
            {title}
          </ThemedText>
          <ThemedText tone="muted" style={styles.intro}>
            {intro}
          </ThemedText>
          <OnlineGate state={account} what="your gym access" section={title}>
            {(me) => (
              <GymBody accountId={me.account.id} memberships={me.memberships}>
                {children}
              </GymBody>
            )}
          </OnlineGate>
        </ScrollView>
      </ScreenRefreshProvider>
    </SafeAreaView>
  );
}

type Membership = { business_id: string; business_name: string; role: StaffRole };

function GymBody({ accountId, memberships, children }: { accountId: string; memberships: readonly Membership[]; children: OnlineTabShellProps["children"] }) {
  const { businessId: routeBusinessId } = useLocalSearchParams<{ businessId?: string }>();
  const gymIds = memberships.map((held) => held.business_id);
  const businessId = resolveBusinessId(routeBusinessId, gymIds) ?? gymIds[0];
  const membership = memberships.find((held) => held.business_id === businessId);
  useEffect(() => {
    if (businessId) setSelectedBusinessId(businessId);
  }, [businessId]);
  return (
    <View style={styles.body}>
      {membership ? (
        <RouteScopeGuard key={`${accountId}:${membership.business_id}`} accountId={accountId} businessId={membership.business_id}>
          {children({ accountId, businessId: membership.business_id, businessName: membership.business_name, role: membership.role })}
        </RouteScopeGuard>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md },
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
  intro: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 20 },
  body: { gap: spacingTokens.md },
});
