import { createHmac } from "node:crypto";
import { recordKind } from "./record-kind";
import { secretFor } from "./secrets";
import type { Store } from "./store";

/** Bytes that a page shows by their address, such as a photo. A changed photo is a new file. */
type StoredFile = { id: string; contentType: string; base64: string };

export const files = recordKind<StoredFile>("files");

export const FILES_PATH = "/api/v1/files/";

const READABLE_SECONDS = 300;

/** A path below the server's origin that whoever holds it can read for some minutes; `expires` is in seconds. */
export function fileLink(store: Store, { gymId, fileId, time }: { gymId: string; fileId: string; time: number }): { path: string; expires: number } {
  const expires = Math.floor(time / 1000) + READABLE_SECONDS;
  return { path: signedFilePath(store, { gymId, fileId, expires }), expires };
}

export function signedFilePath(store: Store, { gymId, fileId, expires }: { gymId: string; fileId: string; expires: number }): string {
  const signature = createHmac("sha256", secretFor(store, "files")).update(`${gymId}/${fileId}/${expires}`).digest("base64url");
  return `${FILES_PATH}${gymId}/${fileId}?expires=${expires}&signature=${signature}`;
}
