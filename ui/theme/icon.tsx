import Ionicons from "@expo/vector-icons/Ionicons";
import type { ComponentProps } from "react";
import { fixedTextSize } from "@/platform/page/fixed-text-size";

export type IconName = ComponentProps<typeof Ionicons>["name"];

/** A glyph beside words. Screen readers pass over it: the control that holds it has a label. */
export function Icon({ name, size, color }: { name: IconName; size: number; color: string }) {
  return <Ionicons name={name} size={size} color={color} style={fixedTextSize} aria-hidden />;
}
