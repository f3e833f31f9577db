/** The phone's status bar; `style` is that of its content. Draws nothing in a browser. */
export { StatusBar } from "expo-status-bar";
