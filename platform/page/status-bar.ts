/** The phone's status bar; `style` is that of its content. */
export { StatusBar } from "expo-status-bar";
