/*
 * Draws the line with which somebody accepts the privacy policy and the terms: a box, and a
 * sentence with links to both documents. The row keeps no state; checked comes from the parent and
 * onToggle asks it for a change. The sentence is made of PageLink parts, which open a document on
 * their own instead of toggling the box.
 */
import { StyleSheet, Text, View } from "react-native";
import { pressByKeys } from "@/platform/page/press-keys";
import { ThemedText } from "@/ui/text/themed-text";
import { Pressable } from "@/ui/theme/pressable";
import { fontFamilies, useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { type LegalPage, legalPageAddress, openLegalPage } from "./legal-pages";

/**
 * The terms go by different names on different screens, and the same name is used for the spoken
 * label and for the link.
 */
type AcceptanceRowProps = {
  /** How this screen names the terms. */
  termsName: "Terms of Service" | "Terms and Conditions";
  checked: boolean;
  onToggle: () => void;
  disabled: boolean;
};

/** The whole row toggles the box; the two documents open from within the sentence. */
export function AcceptanceRow({ termsName, checked, onToggle, disabled }: AcceptanceRowProps) {
  const colors = useThemeColors();
  // Two pressables share onToggle. The outer one makes the whole row tappable but stays out of the
  // tab order and the accessibility tree; the inner one is the control for keyboards and screen
  // readers. A press goes to the innermost of them, so a tap on the box toggles once, not twice.
  return (
    // Only the box speaks as a checkbox: a control may not hold links.
    <Pressable
      accessible={false}
      tabIndex={-1}
      disabled={disabled}
      onPress={onToggle}
      style={[styles.row, { backgroundColor: checked ? colors.soft : colors.panel, borderColor: colors.line, opacity: disabled ? 0.5 : 1 }]}
    >
      <Pressable
        role="checkbox"
        aria-label={`I have read and accept the Privacy Policy and ${termsName}.`}
        aria-checked={checked}
        disabled={disabled}
        onPress={onToggle}
        style={styles.target}
      >
        <View style={[styles.box, { borderColor: checked ? colors.primary : colors.muted, backgroundColor: checked ? colors.primary : colors.background }]}>
          {checked ? <Text style={[styles.mark, { color: colors.onPrimary }]}>✓</Text> : null}
        </View>
      </Pressable>
      <ThemedText kind="body" style={styles.sentence}>
        I have read and accept the <PageLink page="privacy" name="Privacy Policy" /> and <PageLink page="terms" name={termsName} />.
      </ThemedText>
    </Pressable>
  );
}

/** Plain text in a build that names no such page. */
function PageLink({ page, name }: { page: LegalPage; name: string }) {
  // Read before the early return below, since React needs the same hooks in the same order at
  // every render.
  const colors = useThemeColors();
  if (!legalPageAddress(page)) return <Text>{name}</Text>;
  // One function serves both the press and the keys, so the two can't drift apart.
  const open = () => openLegalPage(page);
  return (
    <Text role="link" {...pressByKeys(open)} onPress={open} style={[styles.link, { color: colors.accent }]}>
      {name}
    </Text>
  );
}

/**
 * The box measures 24 and its target 48, which leaves 12 on each side to hit. The sentence takes
 * the remaining width and wraps there.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", borderWidth: 1, borderRadius: radiusTokens.md, padding: spacingTokens.xs, paddingRight: spacingTokens.md },
  target: { width: 48, minHeight: 48, alignItems: "center", justifyContent: "center", borderRadius: radiusTokens.sm },
  box: { width: 24, height: 24, borderWidth: 2, borderRadius: 6, alignItems: "center", justifyContent: "center" },
  mark: { fontFamily: fontFamilies.bold, fontSize: 14, lineHeight: 18 },
  sentence: { flex: 1, paddingVertical: spacingTokens.sm },
  link: { fontFamily: fontFamilies.medium, textDecorationLine: "underline" },
});
