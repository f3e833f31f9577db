import type { TextStyle } from "react-native";

/** Browsers enlarge every text by the user's setting, unless its style says otherwise. */
export const fixedTextSize = { WebkitTextSizeAdjust: "100%" } as TextStyle;
