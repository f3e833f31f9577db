import Constants from "expo-constants";
import { Platform } from "react-native";

const googleIosClientId = process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID?.trim();
const googleIosUrlScheme = process.env.EXPO_PUBLIC_GOOGLE_IOS_URL_SCHEME?.trim();

/** Without the client identifier an iPhone refuses the sign-in, without the scheme it ends the application. */
const mayUseGoogle = Platform.OS !== "ios" || Boolean(googleIosClientId && googleIosUrlScheme);

/** The settings fixed when a build is made. Expo puts them in by their full names, so each is written out. */
export const buildSettings = {
  apiUrl: process.env.EXPO_PUBLIC_API_URL,
  googleWebClientId: mayUseGoogle ? process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID : undefined,
  googleIosClientId,
  termsUrl: process.env.EXPO_PUBLIC_TERMS_URL,
  privacyUrl: process.env.EXPO_PUBLIC_PRIVACY_URL,
  chatOrigin: process.env.EXPO_PUBLIC_CHAT_ORIGIN,
};

export const applicationConfig = {
  scheme: Constants.expoConfig?.scheme,
  version: Constants.expoConfig?.version ?? "",
};
