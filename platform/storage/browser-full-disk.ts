import { settled } from "./browser-store";

/** Noted outside the storage that is in doubt, for all tabs and for the next start. */
const IN_DOUBT = "tovrek-gym disk was full";

const BALLAST = "tovrek-gym-ballast";
const BALLAST_PARTS = 100;
const BALLAST_PART = 60_000;

let makingSafe: Promise<void> | undefined;

/** To be called when the browser has closed or refused a connection: its disk may have been full. */
export function noteDoubt(): void {
  localStorage.setItem(IN_DOUBT, "");
}

/**
 * To be awaited before a connection is opened. Behind a record for which there was no room, Chromium goes on writing in the same
 * file; when it reads that file again, it takes it for damaged and deletes all that the site has stored. So nothing is opened before
 * there is room again, and then so much is written at once that it begins a new file.
 */
export async function whenSafe(): Promise<void> {
  if (localStorage.getItem(IN_DOUBT) === null) return;
  makingSafe ??= navigator.locks.request(BALLAST, makeSafe).finally(() => {
    makingSafe = undefined;
  });
  await makingSafe;
}

async function makeSafe(): Promise<void> {
  // Another tab may have done it meanwhile.
  if (localStorage.getItem(IN_DOUBT) === null) return;
  try {
    const files = await caches.open(BALLAST);
    // Four times what follows: something else may be taking the room meanwhile.
    await files.put("/ballast", new Response(new Uint8Array(4 * BALLAST_PARTS * BALLAST_PART)));
    // A cache that is deleted as a whole keeps its room for as long as a page knows it.
    await files.delete("/ballast");
  } finally {
    await caches.delete(BALLAST);
  }
  const request = indexedDB.open(BALLAST);
  request.onupgradeneeded = () => {
    const parts = request.result.createObjectStore("parts", { autoIncrement: true });
    for (let count = 0; count < BALLAST_PARTS; count += 1) parts.add(new Uint8Array(BALLAST_PART));
  };
  (await settled(request)).close();
  await settled(indexedDB.deleteDatabase(BALLAST));
  localStorage.removeItem(IN_DOUBT);
}
