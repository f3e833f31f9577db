import { loadImageCaches } from "@/platform/storage/image-cache";
import { discardPickedPhotos } from "@/platform/storage/picked-photos";

/** Empties what this phone keeps of member photos, shown or taken. Never fails; one cache does not wait for the other. */
export async function clearMemberPhotoCache(): Promise<void> {
  discardPickedPhotos();
  const caches = await loadImageCaches().catch(() => null);
  await Promise.allSettled([(async () => caches?.clearDiskCache?.())(), (async () => caches?.clearMemoryCache?.())()]);
}
