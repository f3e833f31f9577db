const insertBeforeStart = require("./insert-before-start");

/**
 * A backup holds the databases without their keys: restored, they would say that unsent saves may be lost. The mark holds for all
 * that lies in the folder, which therefore exists before the first database.
 */
module.exports = (config) =>
  insertBeforeStart(config, {
    lines: `    if var databases = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask).first?.appendingPathComponent("SQLite", isDirectory: true) {
      var notBackedUp = URLResourceValues()
      notBackedUp.isExcludedFromBackup = true
      try? FileManager.default.createDirectory(at: databases, withIntermediateDirectories: true)
      try? databases.setResourceValues(notBackedUp)
    }
`,
    purpose: "its databases cannot be kept out of backups",
  });
