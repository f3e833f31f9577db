import { Text, View } from "react-native";

/** Stands for a screen that is not there yet. */
export function NotBuiltYet({ title }: { title: string }) {
  return (
    <View style={{ flex: 1, padding: 24 }}>
      <Text accessibilityRole="header">{title}</Text>
      <Text>This screen is not built yet.</Text>
    </View>
  );
}
