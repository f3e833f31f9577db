import { Directory, File, Paths } from "expo-file-system";

type CacheFile = { name: string; uri: string };

/** The files directly in the cache folder, or in one of its sub-folders, which may be missing; never folders. */
export function listCacheFiles(subFolder?: string): CacheFile[] {
  const folder = subFolder ? new Directory(Paths.cache, subFolder) : Paths.cache;
  if (!folder.exists) return [];
  return folder
    .list()
    .filter((entry) => entry instanceof File)
    .map(({ name, uri }) => ({ name, uri }));
}

/** A file that is already gone is no failure. */
export function deleteFile(uri: string): void {
  const file = new File(uri);
  if (file.exists) file.delete();
}
