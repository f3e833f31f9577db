/*
 * Shows a pressable strip over the screen while `useAppUpdates` gives a banner text, and restarts
 * into the update on a press. It also reports to `banner-place` whether it is shown, and takes
 * from there the distance to keep from the bottom.
 */
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { noteBanner, useBannerDistance } from "@/features/frame/banner-place";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { useAppUpdates } from "./update-runtime";

/** Floats above the tab bar of every live screen while a downloaded update waits for a restart. */
export function UpdateBanner() {
  const colors = useThemeColors();
  const insets = useSafeAreaInsets();
  const distance = useBannerDistance();
  const { bannerText, restart } = useAppUpdates();
  // `bannerText` is set in the phase "ready" alone, so the banner goes away while a new check or
  // download runs.
  const isShown = bannerText !== null;
  // The cleanup withdraws the report when the banner unmounts, too; otherwise it would stay noted
  // as shown after its screen is gone.
  useEffect(() => {
    noteBanner(isShown);
    return () => noteBanner(false);
  }, [isShown]);
  // Stands below the hooks, which must run in the same order on every render, and lets the effect
  // report a hidden banner as well.
  if (!isShown) return null;
  // With `box-none` the outer view takes no touches itself, so those beside the strip reach the
  // screen below.
  return (
    <View pointerEvents="box-none" style={[styles.place, { bottom: insets.bottom + distance }]}>
      <Pressable
        role="button"
        aria-label={bannerText}
        accessibilityHint="Applies the downloaded update now"
        onPress={restart}
        style={({ pressed }) => [styles.banner, { backgroundColor: colors.panel, borderColor: colors.line, opacity: pressed ? 0.85 : 1 }]}
      >
        <Icon name="cloud-download-outline" size={20} color={colors.accent} />
        <ThemedText kind="label" style={styles.text}>
          {bannerText}
        </ThemedText>
        <ThemedText kind="label" strong tone="accent">
          Restart
        </ThemedText>
      </Pressable>
    </View>
  );
}

/**
 * `elevation` draws the shadow on Android, the `shadow` values the one on iOS.
 */
const styles = StyleSheet.create({
  place: { position: "absolute", left: 12, right: 12 },
  banner: {
    minHeight: 48,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: 14,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.sm,
    elevation: 6,
    shadowColor: "#0a0f1c",
    shadowOffset: { width: 0, height: 4 },
    shadowOpacity: 0.16,
    shadowRadius: 12,
  },
  text: { flex: 1 },
});
