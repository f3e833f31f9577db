import Constants from "expo-constants";

/** As in `build-settings.ts`, but the page speaks to the server that it came from. */
export const buildSettings = {
  apiUrl: typeof location === "undefined" ? process.env.EXPO_PUBLIC_API_URL : location.origin,
  googleWebClientId: undefined,
  googleIosClientId: undefined,
  termsUrl: process.env.EXPO_PUBLIC_TERMS_URL,
  privacyUrl: process.env.EXPO_PUBLIC_PRIVACY_URL,
  chatOrigin: process.env.EXPO_PUBLIC_CHAT_ORIGIN,
};

export const applicationConfig = {
  scheme: Constants.expoConfig?.scheme,
  version: Constants.expoConfig?.version ?? "",
};
