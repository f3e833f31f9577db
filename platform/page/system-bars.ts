/** The phone's bars above and, on Android, below the application; `style` is that of their content. */
export { NavigationBar } from "expo-navigation-bar";
export { StatusBar } from "expo-status-bar";
