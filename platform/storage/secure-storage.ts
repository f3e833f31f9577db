import type { KeyValueBackend } from "./key-value-backend";
import { phoneKeyStore } from "./phone-key-store";

/** Small texts in the phone's key store. */
export const secureStorage: KeyValueBackend = {
  getItem: (key) => phoneKeyStore.getItem(storedName(key)),
  setItem: (key, value) => phoneKeyStore.setItem(storedName(key), value),
  deleteItem: (key) => phoneKeyStore.deleteItem(storedName(key)),
};

/** A deleted item is gone at once. */
export async function eraseDeletedItems(): Promise<void> {}

/** "_" itself begins an escape, so that names never meet. */
function storedName(key: string): string {
  return /^[A-Za-z0-9.-]+(?:_[A-Za-z0-9.-]+)*$/.test(key) && !/_x[0-9a-f]/.test(key)
    ? key
    : key.replace(/[^A-Za-z0-9.-]/g, (character) => `_x${character.charCodeAt(0).toString(16)}_`);
}
