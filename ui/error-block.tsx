/*
 * Shows an error message in a card with a "Try again" button that calls `onRetry`. The message is
 * also handed to `useLiveText`, and the card keeps no state, so the parent decides when it goes
 * away.
 */
import { StyleSheet, Text, View } from "react-native";
import { ActionButton } from "./action-button";
import { useLiveText } from "./live-text";
import { cardStyle } from "./panel";
import { fontFamilies, typographyTokens, useThemeColors } from "./theme";

export function ErrorBlock({ message, onRetry }: { message: string; onRetry: () => void }) {
  const colors = useThemeColors();
  useLiveText(message);
  return (
    <View role="alert" aria-live="assertive" style={cardStyle(colors)}>
      <Text style={[styles.message, { color: colors.text }]}>{message}</Text>
      <ActionButton label="Try again" onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  message: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.body, lineHeight: 19 },
});
