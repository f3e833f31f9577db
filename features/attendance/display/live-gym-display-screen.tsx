import { useRouter } from "expo-router";
import { StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { ActionButton } from "@/ui/blocks/action-button";
import { NotBuiltYet } from "@/ui/blocks/not-built-yet";
import { ThemedText } from "@/ui/text/themed-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

export function LiveGymDisplayScreen(_props: { businessId?: string }) {
  const router = useRouter();
  const colors = useThemeColors();
  return (
    <SafeAreaView style={[styles.screen, { backgroundColor: colors.background }]}>
      <ThemedText role="heading" aria-level={1} style={styles.title}>
        Gym QR display
      </ThemedText>
      <NotBuiltYet title="Check-in code" />
      <ActionButton variant="quiet" label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, padding: spacingTokens.lg, gap: spacingTokens.md },
  title: { fontFamily: fontFamilies.bold, fontSize: typographyTokens.sizes.headline },
});
