import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { spacingTokens } from "@/ui/theme/tokens";

type InlineActionProps = {
  label: string;
  /** Says to a screen reader what the label leaves to the eye. */
  spokenLabel?: string;
  /** Says what the action does, where the label alone does not. */
  hint?: string;
  onPress: () => void;
  disabled?: boolean;
  tone?: "accent" | "danger";
  /** At the end of a row, where its last letter is in line with what stands above and below. */
  atEnd?: boolean;
  /** Right below rows that can be pressed, which end where its own space begins. */
  belowRows?: boolean;
};

/** A small action within a text, a row or the head of a panel. */
export function InlineAction({
  label,
  spokenLabel = label,
  hint,
  onPress,
  disabled = false,
  tone = "accent",
  atEnd = false,
  belowRows = false,
}: InlineActionProps) {
  return (
    <Pressable
      role="button"
      aria-label={spokenLabel}
      accessibilityHint={hint}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.action, atEnd && styles.atEnd, belowRows && styles.belowRows, { opacity: disabled ? 0.4 : pressed ? 0.75 : 1 }]}
    >
      <ThemedText kind="label" strong tone={tone}>
        {label}
      </ThemedText>
    </Pressable>
  );
}

/** Several of them, on as many lines as they need: none reaches into the one above. */
export function InlineActions({ children }: { children: ReactNode }) {
  return (
    <WrapRow gap={spacingTokens.lg} rowGap={2 * spacingTokens.sm}>
      {children}
    </WrapRow>
  );
}

const styles = StyleSheet.create({
  // As large as a finger, it reaches into the space around its text: that of neighbours is evenly apart, however short one is.
  action: {
    minWidth: 44,
    // A largest width would count the parent's, which may be that of the text without this space.
    flexShrink: 1,
    minHeight: 44,
    padding: spacingTokens.sm,
    margin: -spacingTokens.sm,
    alignItems: "flex-start",
    justifyContent: "center",
  },
  atEnd: { alignItems: "flex-end" },
  belowRows: { marginTop: 0 },
});
