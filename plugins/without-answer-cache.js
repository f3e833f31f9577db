const { withAppDelegate } = require("expo/config-plugins");

const START = "    let delegate = ReactNativeDelegate()\n";
const NO_CACHE = "    URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)\n";

/** iOS keeps the server's answers on disk by itself: a gym's records would lie there unencrypted, also after a sign-out. */
module.exports = (config) =>
  withAppDelegate(config, (modified) => {
    const { contents } = modified.modResults;
    if (!contents.includes(START)) throw new Error("The application's start has another form: its cache of answers cannot be switched off.");
    if (!contents.includes(NO_CACHE)) modified.modResults.contents = contents.replace(START, NO_CACHE + START);
    return modified;
  });
