import { StyleSheet } from "react-native";
import { fontFamilies, typographyTokens } from "./theme";

/** Text styles that several screens share; the caller adds the colour. */
export const sharedStyles = StyleSheet.create({
  gymName: { fontFamily: fontFamilies.semibold, fontSize: typographyTokens.sizes.title },
  meta: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.label },
  note: { fontFamily: fontFamilies.regular, fontSize: typographyTokens.sizes.caption, lineHeight: 17 },
});
