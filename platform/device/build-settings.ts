import Constants from "expo-constants";

/** The settings fixed when a build is made. Expo puts them in by their full names, so each is written out. */
export const buildSettings = {
  apiUrl: process.env.EXPO_PUBLIC_API_URL,
  googleWebClientId: process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID,
  termsUrl: process.env.EXPO_PUBLIC_TERMS_URL,
  privacyUrl: process.env.EXPO_PUBLIC_PRIVACY_URL,
  chatOrigin: process.env.EXPO_PUBLIC_CHAT_ORIGIN,
};

export const applicationConfig = {
  scheme: Constants.expoConfig?.scheme,
  version: Constants.expoConfig?.version ?? "",
};
