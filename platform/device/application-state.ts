import { AppState } from "react-native";

export function isInForeground(): boolean {
  return AppState.currentState === "active";
}

/** Calls the listener each time the application comes to the front or leaves it; gives the function that ends it. */
export function subscribeForeground(listener: (inForeground: boolean) => void): () => void {
  const subscription = AppState.addEventListener("change", (state) => listener(state === "active"));
  return () => subscription.remove();
}
