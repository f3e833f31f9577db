import { deleteFile, listCacheFiles } from "./cache-files";

/** Deletes a file after it was shared; a failure leaves it to a later sweep. */
export function discardSharedFile(uri: string): void {
  try {
    deleteFile(uri);
  } catch {
    // The next sweep finds it again.
  }
}

/** Removes what interrupted shares left behind. The first failure ends it: the rest waits for the next sweep. */
export function sweepSharedFiles(): void {
  try {
    for (const { name, uri } of listCacheFiles("Print")) if (name.endsWith(".pdf")) deleteFile(uri);
    for (const { name, uri } of listCacheFiles()) if (name.startsWith("tovrek-")) deleteFile(uri);
  } catch {
    // Nobody waits for this.
  }
}

/** Below the cache folder: copies for those who read a file after the share sheet has gone. */
export const HANDED_ON = "HandedOn";

export function discardHandedOnFiles(): void {
  try {
    for (const { uri } of listCacheFiles(HANDED_ON)) deleteFile(uri);
  } catch {
    // The next start finds them again.
  }
}
