/*
 * Leads one installation from an empty database folder through a database file to the marker
 * alone.
 */
import { Directory, Paths } from "expo-file-system";
import { isNewInstallation, rememberInstallation } from "./installation";

test("an installation is new until it was remembered, or holds a gym", () => {
  const databases = new Directory(Paths.document, "SQLite");
  databases.create();
  expect(isNewInstallation()).toBe(true);
  const gym = databases.createFile("gym.db", null);
  expect(isNewInstallation()).toBe(false);
  // With the database gone, only the marker can give `false` below.
  gym.delete();
  rememberInstallation();
  expect(isNewInstallation()).toBe(false);
});
