import { StyleSheet } from "react-native";
import { clearSelectedBusinessId } from "@/auth/selected-gym";
import type { StaffSession } from "@/auth/use-staff-session";
import { openScreen } from "@/features/frame/open-screen";
import { useWarnedSignOut } from "@/features/start/warned-sign-out";
import { WarnedSignOutPanel } from "@/features/start/warned-sign-out-panel";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

export function SignOutPanel({ session }: { session: Pick<StaffSession, "state" | "signOut"> }) {
  const colors = useThemeColors();
  const leaving = useWarnedSignOut({ signOut: () => leaveGym(session), onSignedOut: () => openScreen("/staff/login") });
  const { pending, busy } = leaving;
  return (
    <Panel title="Sign out" info="Ends the staff session on this device. Saves that were never sent are reviewed before they are discarded.">
      <Pressable
        role="button"
        aria-label="Sign out"
        disabled={busy}
        onPress={leaving.requestSignOut}
        style={({ pressed }) => [styles.row, { opacity: busy ? 0.5 : pressed ? 0.75 : 1 }]}
      >
        <Icon name="log-out-outline" size={20} color={colors.danger} />
        <ThemedText kind="body" strong tone="danger">
          {busy ? "Signing out…" : "Sign out"}
        </ThemedText>
      </Pressable>
      {pending === null ? null : (
        <Revealed>
          <WarnedSignOutPanel pending={pending} busy={busy} onConfirm={leaving.confirmSignOut} onCancel={leaving.cancelSignOutWarning} />
        </Revealed>
      )}
    </Panel>
  );
}

/**
 * Its first step discards this screen, and it goes on to the end all the same. A tap may come before it is known who is signed in:
 * then somebody may well be.
 */
async function leaveGym({ state, signOut }: Pick<StaffSession, "state" | "signOut">): Promise<void> {
  if (state.status !== "signed-out" && state.status !== "disabled") await signOut();
  clearSelectedBusinessId();
}

const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    paddingVertical: spacingTokens.sm,
    // Above it the info button's touch area ends: nobody who wants to read may sign out.
    marginBottom: -spacingTokens.sm,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.md,
  },
});
