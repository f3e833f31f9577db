/**
 * Checks that on an iPhone the Google web client identifier is given out only when both the iOS
 * client identifier and the link scheme are set.
 */
const WEB = { EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID: "web" };
const CLIENT = { EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID: "ios" };
const SCHEME = { EXPO_PUBLIC_GOOGLE_IOS_URL_SCHEME: "com.googleusercontent.apps.ios" };

test.each([
  { rule: "both of its own settings there is a Google sign-in", settings: { ...WEB, ...CLIENT, ...SCHEME }, client: "web" },
  { rule: "the client identifier alone there is none", settings: { ...WEB, ...CLIENT }, client: undefined },
  { rule: "the link scheme alone there is none", settings: { ...WEB, ...SCHEME }, client: undefined },
])("on an iPhone with $rule", ({ settings, client }) => {
  jest.replaceProperty(process, "env", { ...process.env, ...settings });
  // The settings are read while their module loads, so it has to load afresh after the environment
  // was replaced.
  jest.isolateModules(() => {
    expect(require("./build-settings").buildSettings.googleWebClientId).toBe(client);
  });
  jest.restoreAllMocks();
});
