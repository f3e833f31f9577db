import { Platform } from "react-native";

/** Only iOS says when a modal has left the screen, and only there must the one below wait for it. */
export const tellsModalDismissal = Platform.OS === "ios";
