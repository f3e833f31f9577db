import satoshiBold from "../../assets/fonts/Satoshi-Bold.ttf";
import satoshiMedium from "../../assets/fonts/Satoshi-Medium.ttf";
import satoshiRegular from "../../assets/fonts/Satoshi-Regular.ttf";

/** The files that the root layout loads before it shows the first screen. */
export const fontSources = {
  "Satoshi-Regular": satoshiRegular,
  "Satoshi-Medium": satoshiMedium,
  "Satoshi-Bold": satoshiBold,
};
