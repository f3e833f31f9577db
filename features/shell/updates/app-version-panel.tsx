import { StyleSheet, Text } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { useLiveText } from "@/ui/text/live-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { useAppUpdates } from "./update-runtime";

/** The running version, and the way to a newer one. Nothing where the build takes no updates over the air. */
export function AppVersionPanel() {
  const colors = useThemeColors();
  const updates = useAppUpdates();
  useLiveText(updates.statusText);
  if (!updates.visible) return null;
  return (
    <Panel title="App version">
      <Row label="Version" value={updates.versionValue} />
      <Row label="Running" value={updates.runningValue} />
      <Text aria-live="polite" style={[styles.text, { color: updates.phase === "failed" ? colors.danger : colors.muted }]}>
        {updates.statusText}
      </Text>
      {updates.errorDetail ? <Text style={[styles.text, styles.detail, { color: colors.muted }]}>{updates.errorDetail}</Text> : null}
      <ActionButton label="Check for updates" disabled={!updates.canCheck} onPress={updates.checkForUpdates} />
      {updates.canRestart ? <ActionButton label="Restart to apply" variant="quiet" onPress={updates.restart} /> : null}
    </Panel>
  );
}

const styles = StyleSheet.create({
  text: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption, lineHeight: 17 },
  detail: { opacity: 0.8 },
});
