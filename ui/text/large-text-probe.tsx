import { StyleSheet, Text } from "react-native";

const PROBE_SIZE = 10;
const LINE_HEIGHT = PROBE_SIZE * 1.5;

/** Unseen, it hears how large texts really are: a browser tells nobody that the user has enlarged them. */
export function TextScaleProbe({ onChange }: { onChange: (scale: number) => void }) {
  return (
    <Text aria-hidden importantForAccessibility="no" onLayout={({ nativeEvent }) => onChange(nativeEvent.layout.height / LINE_HEIGHT)} style={styles.probe}>
      A
    </Text>
  );
}

export function LargeTextProbe({ onChange }: { onChange: (isLarge: boolean) => void }) {
  return <TextScaleProbe onChange={(scale) => onChange(scale > 4 / 3)} />;
}

const styles = StyleSheet.create({ probe: { position: "absolute", opacity: 0, fontSize: PROBE_SIZE, lineHeight: LINE_HEIGHT } });
