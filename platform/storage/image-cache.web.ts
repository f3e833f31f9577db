type ImageCaches = { clearDiskCache?: () => Promise<unknown>; clearMemoryCache?: () => Promise<unknown> };

/** A browser keeps pictures in its own cache, which a page cannot empty. */
export async function loadImageCaches(): Promise<ImageCaches> {
  return {};
}
