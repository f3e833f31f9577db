const { withAppBuildGradle } = require("expo/config-plugins");

const CONFIGS = "    signingConfigs {\n";
const RELEASE = /(\n {8}release \{\n(?: {12}\/\/.*\n)*) {12}signingConfig signingConfigs\.debug\n/;

/**
 * Who installs a release that anybody's debug key has signed must uninstall it before the next one, and loses what is unsent. Without
 * its settings a release therefore fails: the build looks for a key in a file of the name given here, and says that it is missing.
 */
const SIGNING = `        release {
            storeFile new File(projectRoot).toPath().resolve(System.getenv('ANDROID_KEYSTORE') ?: 'ANDROID_KEYSTORE is not set').toFile()
            storePassword System.getenv('ANDROID_KEYSTORE_PASSWORD') ?: ''
            keyAlias System.getenv('ANDROID_KEY_ALIAS') ?: ''
            keyPassword System.getenv('ANDROID_KEYSTORE_PASSWORD') ?: ''
        }
`;

module.exports = (config) =>
  withAppBuildGradle(config, (modified) => {
    const { contents } = modified.modResults;
    if (contents.includes(SIGNING)) return modified;
    if (!contents.includes(CONFIGS) || !RELEASE.test(contents))
      throw new Error("The Android build has another form: its releases would be signed with the debug key.");
    modified.modResults.contents = contents
      .replace(CONFIGS, () => CONFIGS + SIGNING)
      .replace(RELEASE, (_all, start) => `${start}            signingConfig signingConfigs.release\n`);
    return modified;
  });
