/*
 * Draws the strip that tells the state of the phone's copy and offers a sync. `SyncBar` joins what
 * its parent passes with the network state and a clock, then gives the same facts to `syncLine`
 * for the words and to `syncSign` for the icon. It keeps no sync state of its own: presses go out
 * through the callbacks, and a button appears only where its callback was given.
 */
import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import type { SnapshotStatus } from "@/data/local/readers";
import { readNetworkState, subscribeNetworkState } from "@/platform/network/network-state";
import { useNow } from "@/platform/page/clock";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon, type IconName } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { type ThemeColors, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { StaffSyncState } from "./staff-sync";
import { isCopyComplete, isSome, type SyncLineFacts, syncLine } from "./sync-line";

type SyncBarProps = {
  status: StaffSyncState["status"];
  /** Null until the copy has been looked at. */
  snapshot: SnapshotStatus | null;
  /** Saves that wait to be sent, and those that the server refused. */
  pending?: number | null;
  needsAttention?: number | null;
  resetLoss?: StaffSyncState["resetLoss"];
  /** Opens the list of refused saves. */
  onNeedsAttention?: () => void;
  onSync?: () => void;
  syncing?: boolean;
};

/**
 * The age label moves in steps of a minute or more, so half a minute between ticks keeps it close
 * enough.
 */
const CLOCK_INTERVAL_MS = 30_000;

/** One calm line: how fresh the phone's copy is and what waits on this phone. */
export function SyncBar({ onNeedsAttention, onSync, syncing = false, ...sync }: SyncBarProps) {
  const colors = useThemeColors();
  // `syncing` was taken out of the props for its default, so it has to be put back beside the
  // spread. Two hooks run inside this literal; it must stay unconditional.
  const facts: SyncLineFacts = { ...sync, syncing, connected: useConnected(), nowMs: useNow(CLOCK_INTERVAL_MS) };
  const line = syncLine(facts);
  const { icon, color } = syncSign(facts, colors);
  const status = (text: string) => (
    <>
      <Icon name={icon} size={18} color={color} />
      <ThemedText kind="label" tone="muted" style={styles.line}>
        {text}
      </ThemedText>
    </>
  );
  // The words become a button only with at least one refused save and a callback to open them.
  // With two refused saves they end in "2 need attention · view"; a count of 0 or null leaves
  // plain text.
  return (
    <WrapRow align="center" gap={0} style={[styles.strip, { backgroundColor: colors.panel, borderColor: colors.line }]}>
      <Share style={styles.words}>
        {isSome(sync.needsAttention) && onNeedsAttention ? (
          <Pressable
            role="button"
            aria-label={`${sync.needsAttention} saves need attention. Open Needs attention.`}
            accessibilityHint="Opens the list of refused offline saves"
            onPress={onNeedsAttention}
            style={({ pressed }) => [styles.status, { opacity: pressed ? 0.75 : 1 }]}
          >
            {status(`${line} · view`)}
          </Pressable>
        ) : (
          <View style={styles.status}>{status(line)}</View>
        )}
      </Share>
      {onSync ? <SyncButton syncing={syncing} onPress={onSync} /> : null}
    </WrapRow>
  );
}

/**
 * It follows the `syncing` flag, not the status. With the state of `useStaffSync`, a pull that
 * merely waits for its next attempt clears that flag, so a press can end the wait.
 */
function SyncButton({ syncing, onPress }: { syncing: boolean; onPress: () => void }) {
  return (
    <Pressable
      role="button"
      aria-label={syncing ? "Syncing" : "Sync now"}
      accessibilityHint="Fetches the latest gym data now"
      disabled={syncing}
      onPress={onPress}
      style={({ pressed }) => [styles.sync, { opacity: syncing ? 0.5 : pressed ? 0.75 : 1 }]}
    >
      <ThemedText kind="label" strong tone="accent">
        {syncing ? "Syncing…" : "Sync"}
      </ThemedText>
    </Pressable>
  );
}

type Sign = { icon: IconName; color: string };

/** The line says it in words too. A missing network is no alarm. */
function syncSign({ status, snapshot, syncing, resetLoss, needsAttention, connected }: SyncLineFacts, colors: ThemeColors): Sign {
  // The first match wins, so the order is the ranking: a revoked access shows the lock even with
  // refused saves.
  if (status === "access-revoked" || status === "session-expired") return { icon: "lock-closed-outline", color: colors.danger };
  // A warning outlasts a running sync: with a reset loss of 3 the alert stays while the line reads
  // "Syncing…". The `??` makes an omitted loss count as none, while "unknown" still warns.
  if (isSome(needsAttention) || status === "data-reset" || (resetLoss ?? null) !== null) return { icon: "alert-circle-outline", color: colors.warning };
  // Compared with `false` on purpose: null means not known yet and must not look offline.
  if (connected === false) return { icon: "cloud-offline-outline", color: colors.muted };
  if (status === "syncing" || syncing) return { icon: "sync-outline", color: colors.accent };
  return { icon: isCopyComplete(snapshot) ? "cloud-done-outline" : "cloud-download-outline", color: colors.muted };
}

/** Null until it is known, and where it cannot be read. */
function useConnected(): boolean | null {
  const [connected, setConnected] = useState<boolean | null>(null);
  useEffect(() => {
    let current = true;
    const show = (state: { connected: boolean | null }) => {
      // Anything but a plain `false` is held as connected, also a null from the platform.
      if (current) setConnected(state.connected !== false);
    };
    // A failed read leaves the state at null, and the empty handler keeps the rejection from going
    // unhandled.
    readNetworkState().then(show, () => undefined);
    const stop = subscribeNetworkState(show);
    return () => {
      // The read cannot be called off, so the flag mutes it; `stop` ends the subscription alone.
      current = false;
      stop();
    };
  }, []);
  return connected;
}

const styles = StyleSheet.create({
  strip: { minHeight: 44, borderWidth: 1, borderRadius: 12, paddingLeft: spacingTokens.md },
  // Beside "Sync" in large text too, but above the longer "Syncing…".
  words: { flexBasis: 180 },
  status: { minHeight: 44, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm, paddingVertical: spacingTokens.xs },
  line: { flex: 1 },
  sync: { minHeight: 44, minWidth: 44, justifyContent: "center", alignItems: "center", paddingLeft: spacingTokens.xs, paddingRight: spacingTokens.md },
});
