const insertBeforeStart = require("./insert-before-start");

/** iOS keeps the server's answers on disk by itself: a gym's records would lie there unencrypted, also after a sign-out. */
module.exports = (config) =>
  insertBeforeStart(config, {
    lines: "    URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)\n",
    purpose: "its cache of answers cannot be switched off",
  });
