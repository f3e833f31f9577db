const { AndroidConfig, withAndroidManifest } = require("expo/config-plugins");

/** A scanner comes as a keyboard with arrow keys: each time it woke up, Android would build all screens anew, without what was typed. */
module.exports = (config) =>
  withAndroidManifest(config, (modified) => {
    const { $: settings } = AndroidConfig.Manifest.getMainActivityOrThrow(modified.modResults);
    settings["android:configChanges"] += "|navigation";
    return modified;
  });
