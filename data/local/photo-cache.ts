import { loadImageCaches } from "@/platform/storage/image-cache";

/** Empties what the image component keeps of member photos. Never fails; one cache does not wait for the other. */
export async function clearMemberPhotoCache(): Promise<void> {
  const caches = await loadImageCaches().catch(() => null);
  await Promise.allSettled([(async () => caches?.clearDiskCache?.())(), (async () => caches?.clearMemoryCache?.())()]);
}
