import { loadImageCaches } from "@/platform/storage/image-cache";
import { discardReadableFiles } from "./readable-files";

/** Empties what this phone keeps of member photos, shown, taken or shared. Never fails; one cache does not wait for the other. */
export async function clearMemberPhotoCache(): Promise<void> {
  discardReadableFiles();
  const caches = await loadImageCaches().catch(() => null);
  await Promise.allSettled([(async () => caches?.clearDiskCache?.())(), (async () => caches?.clearMemoryCache?.())()]);
}
