import { StyleSheet, Text } from "react-native";

const PROBE_SIZE = 10;

/** Unseen, it hears how large texts really are: a browser tells nobody that the user has enlarged them. */
export function LargeTextProbe({ onChange }: { onChange: (isLarge: boolean) => void }) {
  return (
    <Text aria-hidden importantForAccessibility="no" onLayout={({ nativeEvent }) => onChange(nativeEvent.layout.height > PROBE_SIZE * 2)} style={styles.probe}>
      A
    </Text>
  );
}

const styles = StyleSheet.create({ probe: { position: "absolute", opacity: 0, fontSize: PROBE_SIZE, lineHeight: PROBE_SIZE * 1.5 } });
