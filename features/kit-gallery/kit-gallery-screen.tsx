/*
 * Holds the page back until the fonts have loaded, then lets the `list` route parameter choose
 * between two pages on a themed background.
 */
import { useLocalSearchParams } from "expo-router";
import { StatusBar, View } from "react-native";
import { useFonts } from "@/platform/page/fonts";
import { AppearanceProvider, useAppearanceScheme } from "@/ui/theme/appearance";
import { fontSources } from "@/ui/theme/fonts";
import { useThemeColors } from "@/ui/theme/theme";
import { BlocksPage } from "./blocks-page";
import { LongListPage } from "./long-list-page";

/** Every block of the interface in every state; `list=long` shows a long list alone, to measure its scrolling. */
export function KitGalleryScreen() {
  const [fontsLoaded] = useFonts(fontSources);
  // The page is a component of its own so that its theme hooks run beneath the provider.
  return <AppearanceProvider>{fontsLoaded ? <GalleryPage /> : null}</AppearanceProvider>;
}

function GalleryPage() {
  const { list } = useLocalSearchParams<{ list?: string }>();
  const colors = useThemeColors();
  const scheme = useAppearanceScheme();
  return (
    <View style={{ flex: 1, backgroundColor: colors.background }}>
      <StatusBar barStyle={scheme === "dark" ? "light-content" : "dark-content"} />
      {list === "long" ? <LongListPage /> : <BlocksPage />}
    </View>
  );
}
