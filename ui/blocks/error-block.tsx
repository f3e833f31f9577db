/*
 * Shows a failure message in a card, with a button that calls `onRetry`.
 */
import { StyleSheet, Text, View } from "react-native";
import { useLiveText } from "@/ui/text/live-text";
import { fontFamilies, typographyTokens, useThemeColors } from "@/ui/theme/theme";
import { ActionButton } from "./action-button";
import { cardStyle } from "./panel";

export function ErrorBlock({ message, onRetry }: { message: string; onRetry: () => void }) {
  const colors = useThemeColors();
  // The same message goes to this hook and to the alert below, so a change to how errors are
  // announced has to consider both.
  useLiveText(message);
  return (
    <View style={cardStyle(colors)}>
      <Text role="alert" aria-live="assertive" style={[styles.message, { color: colors.text }]}>
        {message}
      </Text>
      <ActionButton label="Try again" onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  message: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 19 },
});
