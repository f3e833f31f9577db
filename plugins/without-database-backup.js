const insertBeforeStart = require("./insert-before-start");

/**
 * The databases and their keys stay on their iPhone: another one could not open what a backup brings, and would say that unsent
 * saves may be lost. The databases' mark holds for all that lies in the folder, which therefore exists before the first one. Entries
 * of the key store that an older release made for any phone are changed here, before anything writes them.
 */
module.exports = (config) =>
  insertBeforeStart(config, {
    lines: `    if var databases = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask).first?.appendingPathComponent("SQLite", isDirectory: true) {
      var notBackedUp = URLResourceValues()
      notBackedUp.isExcludedFromBackup = true
      try? FileManager.default.createDirectory(at: databases, withIntermediateDirectories: true)
      try? databases.setResourceValues(notBackedUp)
    }
    let keys: [CFString: Any] = [kSecClass: kSecClassGenericPassword, kSecAttrService: "app:no-auth"]
    let onThisPhone: [CFString: Any] = [kSecAttrAccessible: kSecAttrAccessibleAfterFirstUnlockThisDeviceOnly]
    SecItemUpdate(keys as CFDictionary, onThisPhone as CFDictionary)
`,
    purpose: "its databases and keys cannot be kept out of backups",
  });
