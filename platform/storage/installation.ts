import { Directory, File, Paths } from "expo-file-system";

/** Goes with the application when it is deleted, as the databases do. */
const marker = () => new File(Paths.document, "installed");

/** Whether this is the first start since the application was installed. When it cannot be told, nothing stored is at risk. */
export function isNewInstallation(): boolean {
  try {
    const databases = new Directory(Paths.document, "SQLite");
    return !marker().exists && !(databases.exists && databases.list().length > 0);
  } catch {
    return false;
  }
}

export function rememberInstallation(): void {
  try {
    marker().create({ overwrite: true });
  } catch {
    // The next start counts as the first one again, unless a gym was saved meanwhile.
  }
}
