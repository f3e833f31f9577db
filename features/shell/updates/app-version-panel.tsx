/*
 * Lays out what `useAppUpdates` returns as rows, a status line and buttons, and decides nothing
 * itself beyond the tone of the status. A press on a button changes the state behind the hook, and
 * the panel renders anew with the texts that follow from it.
 */
import { StyleSheet } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { ThemedText } from "@/ui/text/themed-text";
import { useAppUpdates } from "./update-runtime";

/** The running version, and the way to a newer one. Nothing where the build takes no updates over the air. */
export function AppVersionPanel() {
  // The hook keeps the step and outcome of a press per caller, so a failed check started here
  // shows in this panel and not in the banner.
  const updates = useAppUpdates();
  if (!updates.visible) return null;
  return (
    <Panel title="App version">
      <Row label="Version" value={updates.versionValue} />
      <Row label="Running" value={updates.runningValue} />
      <ThemedText kind="caption" aria-live="polite" tone={updates.phase === "failed" ? "danger" : "muted"}>
        {updates.statusText}
      </ThemedText>
      {updates.errorDetail ? (
        <ThemedText kind="caption" tone="muted" style={styles.detail}>
          {updates.errorDetail}
        </ThemedText>
      ) : null}
      <ActionButton label="Check for updates" disabled={!updates.canCheck} onPress={updates.checkForUpdates} />
      {updates.canRestart ? <ActionButton label="Restart to apply" variant="quiet" onPress={updates.restart} /> : null}
    </Panel>
  );
}

const styles = StyleSheet.create({
  detail: { opacity: 0.8 },
});
