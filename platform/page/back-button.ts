import { BackHandler } from "react-native";

/** Takes every press of the phone's back button, so that it goes no further. Gives the function that ends this. */
export function onBackButton(press: () => void): () => void {
  const subscription = BackHandler.addEventListener("hardwareBackPress", () => {
    press();
    return true;
  });
  return () => subscription.remove();
}
