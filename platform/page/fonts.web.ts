export { useFonts } from "expo-font";

/**
 * Browsers draw a text again once its font has arrived.
 */
export const redrawsForLateFonts = true;
