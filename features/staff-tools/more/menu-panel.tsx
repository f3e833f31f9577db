/*
 * Draws one titled group of the menu as a panel of links. The entries arrive already filtered for
 * the role, so whatever is passed in is shown, in the given order. A press pushes the entry's path
 * with the business id as a parameter, which lets the opened screen work on the same gym.
 */
import { useRouter } from "expo-router";
import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { useIsLargeText } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import type { MenuGroup } from "./more-menu";

/** Links that open their screen for the same gym. */
export function MenuPanel({ title, entries, businessId }: MenuGroup & { businessId: string }) {
  // `push` adds the screen to the history, so going back leads to this menu again.
  const router = useRouter();
  const colors = useThemeColors();
  // The words need the room then.
  const isLargeText = useIsLargeText();
  // From the second row on, a row draws a hairline above itself: three entries have two lines
  // between them, and a single entry has none. The label alone is the link's name for a screen
  // reader, as `aria-label` takes the place of the texts inside.
  return (
    <Panel title={title}>
      <View style={styles.rows}>
        {entries.map(({ id, label, detail, icon, pathname }, index) => (
          <Pressable
            key={id}
            role="link"
            aria-label={label}
            onPress={() => router.push({ pathname, params: { businessId } })}
            style={({ pressed }) => [
              styles.row,
              index > 0 && { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.line },
              pressed && styles.pressed,
            ]}
          >
            {isLargeText ? null : <Icon name={icon} size={20} color={colors.accent} />}
            <WrapRow align="center" rowGap={0} style={styles.texts}>
              <ThemedText kind="label" strong style={styles.label}>
                {label}
              </ThemedText>
              <Share>
                <ThemedText kind="caption" tone="muted" style={styles.detail}>
                  {detail}
                </ThemedText>
              </Share>
            </WrapRow>
            <Icon name="chevron-forward" size={16} color={colors.muted} />
          </Pressable>
        ))}
      </View>
    </Panel>
  );
}

/**
 * `texts` takes the width that the icons leave, which keeps the arrows in one column at the right
 * edge however short the words are.
 */
const styles = StyleSheet.create({
  // The last row brings its own room.
  rows: { marginBottom: -spacingTokens.sm },
  row: { minHeight: 48, flexDirection: "row", alignItems: "center", gap: spacingTokens.sm },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, paddingVertical: spacingTokens.xs },
  // A word longer than the row breaks, so that it stays off the arrow.
  label: { maxWidth: "100%" },
  detail: { textAlign: "right" },
});
