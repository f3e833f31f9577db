/*
 * Draws the platform's refresh control in the colours of the theme. Props of the caller win over
 * these colours.
 */
import { RefreshControl, type RefreshControlProps } from "react-native";
import { useThemeColors } from "@/ui/theme/theme";

export function PullRefreshControl({ enabled = true, ...control }: RefreshControlProps) {
  const colors = useThemeColors();
  return <RefreshControl tintColor={colors.muted} colors={[colors.accent]} progressBackgroundColor={colors.panel} {...control} enabled={enabled} />;
}
