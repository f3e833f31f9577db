/*
 * Offers the appearance choices as a group of tiles and stores the one that is pressed. The
 * preference comes from a shared hook and flows down to mark the selected tile; a press goes back
 * up through choose. One pair of motion values, driven by the preference, serves all the tiles.
 */
import { StyleSheet, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { useIsLargeText } from "@/ui/text/text-scale";
import { useAppearancePreference } from "@/ui/theme/appearance";
import type { ThemePreference } from "@/ui/theme/theme-preference";
import { spacingTokens } from "@/ui/theme/tokens";
import { AppearanceTileButton } from "./appearance-tile-button";
import { APPEARANCE_TILES } from "./theme-previews";
import { useTileMotion } from "./use-tile-motion";

/** The look of every screen: the phone's own, light or dark. */
export function AppearancePicker() {
  const isLargeText = useIsLargeText();
  const { preference, setPreference } = useAppearancePreference();
  const { scale, badgeOpacity } = useTileMotion(preference);
  const choose = (chosen: ThemePreference) => {
    // Pressing the tile that is already selected changes nothing, so the preference is not set
    // again.
    if (chosen !== preference) setPreference(chosen);
  };
  return (
    <Panel title="Appearance">
      <Note text="Applies to every screen on this phone." />
      <View role="radiogroup" aria-label="Appearance" style={isLargeText ? styles.lines : styles.tiles}>
        {APPEARANCE_TILES.map((tile) => (
          <AppearanceTileButton
            key={tile.preference}
            tile={tile}
            selected={tile.preference === preference}
            scale={scale}
            badgeOpacity={badgeOpacity}
            onPress={() => choose(tile.preference)}
            idPrefix="appearance"
          />
        ))}
      </View>
    </Panel>
  );
}

/**
 * Tiles stand side by side by default; with large text they are stacked, so that their labels have
 * the full width.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: "row", gap: spacingTokens.sm },
  lines: { gap: spacingTokens.md },
});
