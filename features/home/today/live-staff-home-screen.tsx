import { ScrollView, StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useStaffSession } from "@/auth/use-staff-session";
import { useScreenBusinessId } from "@/data/live/selected-gym";
import { readLocalSingleton, withScopeReader } from "@/data/local/readers";
import { readSessionBoundLastScope } from "@/data/local/scope-decisions";
import type { PullStore } from "@/data/local/staff-db";
import { readMe } from "@/features/shell/read-me";
import { LiveSyncHeader } from "@/features/shell/sync/live-sync-header";
import { LoadingBlock } from "@/ui/loading-block";
import { Panel } from "@/ui/panel";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";
import { spacingTokens } from "@/ui/tokens";
import { useAsync } from "@/ui/use-async";

/** The first tab. So far it only keeps the gym's copy in step. */
export function LiveStaffHomeScreen(_props: { businessId?: string }) {
  const colors = useThemeColors();
  const { status } = useStaffSession().state;
  return (
    <SafeAreaView edges={["top", "bottom"]} style={[styles.screen, { backgroundColor: colors.background }]}>
      <ScrollView contentContainerStyle={styles.column}>
        <ThemedText role="heading" aria-level={1} style={styles.title}>
          Today
        </ThemedText>
        {status === "signed-in" || status === "signed-in-offline" ? <Gym /> : null}
      </ScrollView>
    </SafeAreaView>
  );
}

function Gym() {
  const selectedId = useScreenBusinessId(null);
  const access = useAsync(async () => {
    const me = await readMe();
    return { me, copy: me.ok ? null : await readSavedGym() };
  }, []);
  if (access.status !== "ready") return <LoadingBlock what="your gym access" />;
  const { me, copy } = access.data;
  const membership = me.ok ? me.data.memberships.find((held) => held.business_id === selectedId) : undefined;
  const gym = me.ok && membership ? { name: membership.business_name, accountId: me.data.account.id, businessId: membership.business_id } : copy;
  if (!gym) return null;
  return (
    <>
      <Panel title={gym.name} />
      <LiveSyncHeader accountId={gym.accountId} businessId={gym.businessId} />
    </>
  );
}

/** The gym that was last open, from this phone's copy. */
async function readSavedGym() {
  const scope = await readSessionBoundLastScope();
  if (!scope) return null;
  const read = (store: PullStore) => readLocalSingleton<{ name: string }>(store, "business_profile", "profile");
  const profile = await withScopeReader(scope.accountId, scope.businessId, read);
  return profile && { ...scope, name: profile.name };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg, gap: spacingTokens.md },
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
