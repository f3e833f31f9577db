import { Platform } from "react-native";

/** On phones `aria-live` does nothing to a text: there, one that changes by itself must be spoken. */
export const hasLiveRegions = Platform.OS === "web";
