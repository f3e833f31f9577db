import { StyleSheet } from "react-native";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";

type SumLineProps = {
  /** Empty while none is chosen. */
  branchName: string;
  /** Stands there until then. */
  branchLabel: string;
  amount: string;
  /** Quiet while nothing is entered. */
  isEntered: boolean;
};

/** What the button below it records, and where. */
export function SumLine({ branchName, branchLabel, amount, isEntered }: SumLineProps) {
  return (
    <WrapRow align="baseline" gap={spacingTokens.md} rowGap={0} style={styles.sum}>
      <ThemedText kind="label" tone={branchName ? "text" : "muted"}>
        {branchName || branchLabel}
      </ThemedText>
      <ThemedText kind="body" strong tone={isEntered ? "text" : "muted"}>
        {amount}
      </ThemedText>
    </WrapRow>
  );
}

const styles = StyleSheet.create({ sum: { justifyContent: "space-between" } });
