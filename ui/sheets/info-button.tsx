import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { InfoSheet } from "./info-sheet";

type InfoButtonProps = {
  title: string;
  body: string | readonly string[];
};

/** A small round button that opens a short explanation. */
export function InfoButton({ title, body }: InfoButtonProps) {
  const colors = useThemeColors();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Pressable
        role="button"
        aria-label={`About ${title}`}
        accessibilityHint="Opens a short explanation"
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.touchArea, { opacity: pressed ? 0.6 : 1 }]}
      >
        <View style={[styles.disc, { backgroundColor: colors.background }]}>
          <Icon name="information-circle-outline" size={20} color={colors.muted} />
        </View>
      </Pressable>
      <InfoSheet visible={open} title={title} paragraphs={typeof body === "string" ? [body] : body} onClose={() => setOpen(false)} />
    </>
  );
}

const styles = StyleSheet.create({
  // Touches count 8 beyond the disc on every side, which the margin takes back from the layout.
  // The focus ring stands around the disc alone.
  touchArea: { padding: 8, margin: -8, borderRadius: 24, outlineOffset: -10 },
  disc: { width: 32, height: 32, borderRadius: 16, alignItems: "center", justifyContent: "center" },
});
