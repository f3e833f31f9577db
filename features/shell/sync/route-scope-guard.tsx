/*
 * Holds back a gym's screen until it is settled whether the route may open that gym. While an
 * effect awaits `decideEntry`, a loading block stands in for the children, so nothing below mounts
 * for the gym too early. The answer then either lets the children through or puts a panel in their
 * place that leads back to the staff home.
 */
import { useRouter } from "expo-router";
import { type ReactNode, useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { isSwitchConfirmed } from "@/data/live/selected-gym";
import { decideRouteScopeEntry, type RouteScopeEntry } from "@/data/local/scope-decisions";
import { getActiveScope, readActiveScope } from "@/data/local/sync-state";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { ActionButton } from "@/ui/action-button";
import { LoadingBlock } from "@/ui/loading-block";
import { Panel } from "@/ui/panel";
import { fontFamilies, typographyTokens } from "@/ui/theme";
import { ThemedText } from "@/ui/themed-text";

type Id = string | null | undefined;

type RouteScopeGuardProps = { accountId: Id; businessId: Id; children: ReactNode };

/**
 * Lets a gym's screen open only when no other gym's unsent saves stand in the way. It decides once: give it a key made of
 * account and gym.
 */
export function RouteScopeGuard({ accountId, businessId, children }: RouteScopeGuardProps) {
  // With an id missing there is nothing to decide: the children show at once and the effect
  // returns early. This initial value counts on the first mount only, which is why the key
  // matters.
  const [entry, setEntry] = useState<"checking" | RouteScopeEntry>(accountId && businessId ? "checking" : "stay");
  useEffect(() => {
    if (!accountId || !businessId) return;
    // An answer that arrives after an unmount, or after the ids changed, is dropped.
    let current = true;
    void decideEntry(accountId, businessId).then((decided) => {
      if (current) setEntry(decided);
    });
    return () => {
      current = false;
    };
  }, [accountId, businessId]);

  if (entry === "checking") return <LoadingBlock what="gym access" />;
  return entry === "blocked-unsent" ? <BlockedPanel /> : children;
}

/** What cannot be told blocks. The unsent saves are counted only for a gym that is not open already. */
async function decideEntry(accountId: string, businessId: string): Promise<RouteScopeEntry> {
  try {
    const facts = { routeBusinessId: businessId, accountId, active: getActiveScope() ?? (await readActiveScope()) };
    // A first look without the outbox. Only "stay" is taken from it; other answers wait for the
    // steps below.
    if (decideRouteScopeEntry({ ...facts, summary: null }) === "stay") return "stay";
    if (isSwitchConfirmed(businessId)) return "switch-ok";
    return decideRouteScopeEntry({ ...facts, summary: await readUnsentOutboxSummary() });
  } catch {
    // A failed read also ends here, so the promise does not reject and leave the guard on
    // "checking".
    return "blocked-unsent";
  }
}

function BlockedPanel() {
  const router = useRouter();
  return (
    <Panel title="Switch gyms in the gym picker">
      <ThemedText tone="muted" style={styles.text}>
        This link opens a different gym while another gym still has unsent saves on this phone. They wait on this phone and are sent when that gym is opened
        again. Return to the live staff home and choose a gym there — unsent saves are reviewed before the switch.
      </ThemedText>
      <ActionButton label="Back to live staff home" onPress={() => router.replace("/staff/live")} />
    </Panel>
  );
}

const styles = StyleSheet.create({
  text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 20 },
});
