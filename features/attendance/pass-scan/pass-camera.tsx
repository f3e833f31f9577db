/*
 * Shows the camera that reads passes or, once access is known to be missing, a panel with the ways
 * to get it. The text of a code goes straight to the caller through `onRead`; the only state kept
 * here is about the torch. The torch switch appears after the camera has reported that there is a
 * torch.
 */
import { useState } from "react";
import { View } from "react-native";
import { canOpenAppSettings, openAppSettings } from "@/platform/device/links";
import { QrCamera, useCameraPermission } from "@/platform/device/qr-camera";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";

/** The camera asks for nothing by itself; without it passes are typed. */
export function PassCamera({ onRead }: { onRead: (text: string) => void }) {
  const [permission, ask] = useCameraPermission();
  const [torch, setTorch] = useState(false);
  // Stays false until the camera is ready and reports on its torch, so no switch shows before
  // that.
  const [hasTorch, setHasTorch] = useState(false);
  // While the permission is still unknown the camera view is rendered, so the panel does not flash
  // up before the answer. If asking again is possible, the panel has a button for it; otherwise
  // the settings are the way left, offered where the app can open them.
  if (permission && !permission.granted) {
    return (
      <Panel title="Camera unavailable">
        <ThemedText kind="body" tone="muted">
          {permission.canAskAgain
            ? "Camera access is needed to scan. Allow it, or type the token below."
            : "Camera access was denied. Open Settings to allow it, or type the token below."}
        </ThemedText>
        {permission.canAskAgain ? <ActionButton label="Allow camera" onPress={() => void ask()} /> : null}
        {canOpenAppSettings ? <ActionButton variant="quiet" label="Open settings" onPress={() => void openAppSettings()} /> : null}
      </Panel>
    );
  }
  return (
    <View style={{ gap: spacingTokens.sm }}>
      <QrCamera torch={torch} onRead={onRead} onReady={(camera) => setHasTorch(camera.hasTorch)} style={{ height: 260, borderRadius: radiusTokens.lg }} />
      {hasTorch ? <TorchSwitch on={torch} onChange={setTorch} /> : null}
    </View>
  );
}

/**
 * Keeps no state: a press hands the opposite of `on` to the parent. The spoken label names what a
 * press does, the visible text how things stand.
 */
function TorchSwitch({ on, onChange }: { on: boolean; onChange: (on: boolean) => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      role="switch"
      aria-label={on ? "Turn torch off" : "Turn torch on"}
      aria-checked={on}
      onPress={() => onChange(!on)}
      style={{ minHeight: 44, flexDirection: "row", alignItems: "center", justifyContent: "center", gap: spacingTokens.sm }}
    >
      <Icon name={on ? "flashlight" : "flashlight-outline"} size={18} color={colors.accent} />
      <ThemedText kind="label" strong tone="accent">
        {on ? "Torch on" : "Torch off"}
      </ThemedText>
    </Pressable>
  );
}
