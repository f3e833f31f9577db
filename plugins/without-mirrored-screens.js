const { AndroidConfig, withAndroidManifest } = require("expo/config-plugins");

/**
 * A phone set to Arabic, Urdu or Hebrew would lay out the English texts from right to left, with the months of a chart below the
 * wrong bars. The build would stop at a package that declares otherwise, unless it is told which of the two counts.
 */
module.exports = (config) =>
  withAndroidManifest(config, (modified) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(modified.modResults);
    Object.assign(application.$, { "android:supportsRtl": "false", "tools:replace": "android:supportsRtl" });
    return modified;
  });
