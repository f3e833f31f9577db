const FOLDER = "tovrek-gym-keys";

/** Chromium drops the files of a private window ten minutes after their last use, and opening the folder is one. */
setInterval(() => void openFolder().catch(() => undefined), 4 * 60_000);

/**
 * Random bytes that are half of a key, in files of their own. Unlike what a browser's database deletes, a deleted file is gone.
 * A private window may have no such files; nothing of it is kept either, and there the name alone has to do.
 */
export async function newKeyPart(): Promise<string> {
  const part = crypto.randomUUID();
  const file = await (await openFolder())?.getFileHandle(part, { create: true });
  const writing = await file?.createWritable?.();
  await writing?.write(crypto.getRandomValues(new Uint8Array(32)));
  await writing?.close();
  return part;
}

/** Null when it was deleted. */
export async function readKeyPart(part: string): Promise<Uint8Array<ArrayBuffer> | null> {
  const folder = await openFolder();
  if (!folder) return new TextEncoder().encode(part);
  try {
    const file = await (await folder.getFileHandle(part)).getFile();
    return new Uint8Array(await file.arrayBuffer());
  } catch (failure) {
    if ((failure as DOMException).name === "NotFoundError") return null;
    throw failure;
  }
}

export async function deleteOtherKeyParts(kept: string): Promise<void> {
  const folder = await openFolder();
  if (!folder) return;
  const parts: string[] = [];
  for await (const part of folder.keys()) if (part !== kept) parts.push(part);
  await Promise.all(parts.map((part) => folder.removeEntry(part)));
}

async function openFolder(): Promise<FileSystemDirectoryHandle | null> {
  const root = await navigator.storage?.getDirectory?.().catch(() => null);
  return (await root?.getDirectoryHandle(FOLDER, { create: true })) ?? null;
}
