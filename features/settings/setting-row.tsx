/*
 * Draws one entry of a settings list, with title and detail on the left, an optional state beside
 * them and optional actions below. It holds no state, and the caller supplies all texts ready to
 * show.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { InlineActions } from "@/ui/forms/inline-action";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";

type SettingRowProps = {
  title: string;
  detail: string;
  /**
   * May be null, as for a support request without a status; the texts then stand alone.
   */
  pill?: ReactNode;
  /** Below the texts. */
  actions?: ReactNode;
};

/** One entry of a register: what it is, more about it, and its state. */
export function SettingRow({ title, detail, pill, actions }: SettingRowProps) {
  const colors = useThemeColors();
  return (
    <View style={[styles.entry, { borderColor: colors.line }]}>
      <WrapRow align="center">
        <Share least={160} style={styles.texts}>
          <ThemedText kind="label" strong>
            {title}
          </ThemedText>
          <Note kind="caption" text={detail} />
        </Share>
        {pill}
      </WrapRow>
      {actions ? <InlineActions>{actions}</InlineActions> : null}
    </View>
  );
}

/**
 * Each entry draws its own top line, which separates it from what stands above. The line's colour
 * depends on the theme and is therefore added at render.
 */
const styles = StyleSheet.create({
  entry: { borderTopWidth: StyleSheet.hairlineWidth, paddingTop: spacingTokens.sm, gap: spacingTokens.xs },
  texts: { gap: 2 },
});
