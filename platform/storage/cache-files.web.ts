/** A browser hands a shared file to its downloads and keeps none itself. */
type CacheFile = { name: string; uri: string };

export function listCacheFiles(_subFolder?: string): CacheFile[] {
  return [];
}

export function deleteFile(_uri: string): void {}
