export { useFonts } from "expo-font";

/** Phones measure and draw a text once: one that comes before its font keeps the system's own. */
export const redrawsForLateFonts = false;
