type ImageCaches = { clearDiskCache?: () => Promise<unknown>; clearMemoryCache?: () => Promise<unknown> };

/** The caches of the image component, which is loaded only when it is first needed. */
export async function loadImageCaches(): Promise<ImageCaches> {
  return (await import("expo-image")).Image;
}
