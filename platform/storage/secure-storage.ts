import * as SecureStore from "expo-secure-store";
import type { KeyValueBackend } from "./key-value-backend";
import { limitedKeyStore } from "./limited-key-store";

/** The background sync reads its keys on a locked phone, once it was unlocked after its start. */
const OPTIONS: SecureStore.SecureStoreOptions = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK };

/** Small texts in the phone's key store. */
export const secureStorage: KeyValueBackend = limitedKeyStore({
  getItem: (key) => SecureStore.getItemAsync(storedName(key), OPTIONS),
  setItem: (key, value) => SecureStore.setItemAsync(storedName(key), value, OPTIONS),
  deleteItem: (key) => SecureStore.deleteItemAsync(storedName(key), OPTIONS),
});

/** A deleted item is gone at once. */
export async function eraseDeletedItems(): Promise<void> {}

/** The key store takes letters, digits, ".", "-" and "_" only; "_" itself begins an escape, so names never meet. */
function storedName(key: string): string {
  return /^[A-Za-z0-9.-]+(?:_[A-Za-z0-9.-]+)*$/.test(key) && !/_x[0-9a-f]/.test(key)
    ? key
    : key.replace(/[^A-Za-z0-9.-]/g, (character) => `_x${character.charCodeAt(0).toString(16)}_`);
}
