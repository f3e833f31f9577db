import type { TextStyle } from "react-native";

/** For letters that are part of a picture. Phones take `allowFontScaling={false}` for it. */
export const fixedTextSize: TextStyle = {};
