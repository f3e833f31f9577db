import type { ReactNode } from "react";
import { View } from "react-native";
import { cardStyle } from "@/ui/blocks/panel";
import { useThemeColors } from "@/ui/theme/theme";

/** A chart that stands by itself; it brings its own title. */
export function ChartCard({ children }: { children: ReactNode }) {
  return <View style={cardStyle(useThemeColors())}>{children}</View>;
}
