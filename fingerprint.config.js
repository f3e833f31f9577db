const { DEFAULT_SOURCE_SKIPS, SourceSkips } = require("expo/fingerprint");

/** Neither changes a build's native code: an update over the air that follows such a change would reach nobody. */
module.exports = { sourceSkips: DEFAULT_SOURCE_SKIPS | SourceSkips.PackageJsonScriptsAll | SourceSkips.GitIgnore };
