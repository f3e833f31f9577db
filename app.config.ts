import assert from "node:assert/strict";
import { X509Certificate } from "node:crypto";
import { readFileSync } from "node:fs";
import { relative, resolve } from "node:path";
import type { ExpoConfig } from "expo/config";

/** Updates are code from outside: the service stays off until both an address and a certificate are set. */
const updatesUrl = process.env.UPDATES_URL;
const updatesCertificate = process.env.UPDATES_CERTIFICATE;
const signedUpdates = Boolean(updatesUrl && updatesCertificate);
// Expo's commands show the sentence of an assertion alone; any other error comes with its stack.
assert(!updatesCertificate || isCertificate(updatesCertificate), "UPDATES_CERTIFICATE must be the path of a certificate's file.");

/** What staff and the stores call a release. Apple takes no further build of one that it has approved. */
const version = process.env.APP_VERSION || "1.0.0";

/** Stores and phones take an update only with a higher one. */
const buildNumber = process.env.BUILD_NUMBER || "1";
assert(/^[1-9]\d*$/.test(buildNumber), "BUILD_NUMBER must be a whole number above 0.");

/** The link by which Google's sign-in comes back to an iPhone. */
const googleIosUrlScheme = process.env.EXPO_PUBLIC_GOOGLE_IOS_URL_SCHEME?.trim();
assert(
  !googleIosUrlScheme || googleIosUrlScheme.startsWith("com.googleusercontent.apps."),
  'EXPO_PUBLIC_GOOGLE_IOS_URL_SCHEME must begin with "com.googleusercontent.apps.".',
);

const CAMERA_USES = "Tovrek Gym uses the camera to scan member passes and to take member photos.";

const config: ExpoConfig = {
  name: "Tovrek Gym",
  slug: "tovrek-gym",
  scheme: "tovrek",
  version,
  orientation: "portrait",
  userInterfaceStyle: "automatic",
  icon: "./assets/images/icon.png",
  platforms: ["android", "ios", "web"],
  // An update over the air reaches only builds of the same native code, whose fingerprint is taken when they are made.
  runtimeVersion: { policy: "fingerprint" },
  updates: signedUpdates
    ? {
        url: updatesUrl,
        codeSigningCertificate: relative(__dirname, resolve(__dirname, updatesCertificate!)),
        codeSigningMetadata: { keyid: "main", alg: "rsa-v1_5-sha256" },
      }
    : { enabled: false },
  android: {
    package: "com.tovrek.gym",
    versionCode: Number(buildNumber),
    allowBackup: false,
    adaptiveIcon: { foregroundImage: "./assets/images/adaptive-icon.png", monochromeImage: "./assets/images/adaptive-icon.png", backgroundColor: "#0a0f1c" },
    // Packages ask for them; nothing here needs them.
    blockedPermissions: ["SYSTEM_ALERT_WINDOW", "VIBRATE", "READ_EXTERNAL_STORAGE", "ACCESS_WIFI_STATE"].map((name) => `android.permission.${name}`),
  },
  ios: {
    bundleIdentifier: "com.tovrek.gym",
    buildNumber,
    appleTeamId: process.env.APPLE_TEAM_ID,
    supportsTablet: true,
    infoPlist: { LSApplicationQueriesSchemes: ["whatsapp"] },
    // The database and all connections are encrypted by the system's own means.
    config: { usesNonExemptEncryption: false },
  },
  web: { bundler: "metro", output: "single", name: "Tovrek Gym" },
  plugins: [
    ["expo-router", { sitemap: false }],
    "expo-font",
    "expo-image",
    "expo-sharing",
    "expo-background-task",
    "expo-status-bar",
    // With Android's own contrast the bar of three buttons would follow the phone's look, not the chosen one.
    ["expo-navigation-bar", { enforceContrast: false }],
    "expo-web-browser",
    "./plugins/with-chat-query",
    "./plugins/with-scanners",
    "./plugins/without-answer-cache",
    "./plugins/without-database-backup",
    "./plugins/without-mirrored-screens",
    "./plugins/with-steady-requests",
    "./plugins/with-release-signing",
    [
      "expo-splash-screen",
      {
        image: "./assets/images/splash.png",
        imageWidth: 120,
        backgroundColor: "#f4f7fb",
        dark: { image: "./assets/images/splash-dark.png", backgroundColor: "#0a0f1c" },
      },
    ],
    ...(googleIosUrlScheme ? [["@react-native-google-signin/google-signin", { iosUrlScheme: googleIosUrlScheme }] as [string, object]] : []),
    ["expo-sqlite", { useSQLCipher: true }],
    ["expo-secure-store", { configureAndroidBackup: true, faceIDPermission: false }],
    ["expo-camera", { cameraPermission: CAMERA_USES, microphonePermission: false, recordAudioAndroid: false }],
    [
      "expo-image-picker",
      {
        cameraPermission: CAMERA_USES,
        photosPermission: "Tovrek Gym reads the photo that you choose for a member.",
        microphonePermission: false,
      },
    ],
  ],
  experiments: { reactCompiler: true, chunking: { mode: "granular" } },
};

function isCertificate(path: string): boolean {
  try {
    return Boolean(new X509Certificate(readFileSync(resolve(__dirname, path), "utf8")));
  } catch {
    return false;
  }
}

export default config;
