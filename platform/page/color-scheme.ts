import { Appearance } from "react-native";

/** The phone's keyboard, dialogs and menus take the scheme that the application shows, whether or not it is the phone's own. */
export function showColorScheme(scheme: "light" | "dark", followsPhone: boolean): void {
  Appearance.setColorScheme(followsPhone ? "auto" : scheme);
}
