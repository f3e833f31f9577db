import type { ErrorBoundaryProps } from "expo-router";
import { StyleSheet } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { ServerState } from "@/ui/blocks/state-panels";
import { spacingTokens } from "@/ui/theme/tokens";

/** Stands for a live screen that broke while it was drawn. The tabs and all other screens go on. */
export function FailedScreen({ retry }: ErrorBoundaryProps) {
  return (
    <SafeAreaView edges={["top"]} style={styles.screen}>
      <ServerState onRetry={() => void retry()} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ screen: { width: "100%", maxWidth: 640, alignSelf: "center", padding: spacingTokens.lg } });
