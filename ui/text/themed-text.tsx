import { Text, type TextProps } from "react-native";
import { useThemeColors } from "@/ui/theme/theme";

export type TextTone = "text" | "muted" | "accent" | "danger" | "warning" | "success";

/** The tone's colour wins over one in `style`. */
export function ThemedText({ tone = "text", style, ...text }: TextProps & { tone?: TextTone }) {
  const colors = useThemeColors();
  return <Text {...text} style={[style, { color: colors[TONES.includes(tone) ? tone : "text"] }]} />;
}

const TONES: readonly TextTone[] = ["text", "muted", "accent", "danger", "warning", "success"];
