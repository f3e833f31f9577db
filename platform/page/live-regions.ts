import { Platform } from "react-native";

/** iOS has no live regions: there, a text that changes by itself must be spoken. */
export const hasLiveRegions = Platform.OS !== "ios";
