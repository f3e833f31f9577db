import * as SecureStore from "expo-secure-store";
import type { KeyValueBackend } from "./key-value-backend";
import { limitedKeyStore } from "./limited-key-store";
import { rememberedKeyStore } from "./remembered-key-store";

/**
 * The background sync reads its keys and the session's cookie on a locked phone, once it was unlocked after its start. No backup
 * takes them to another iPhone, which would open signed in. Entries of older releases are moved by `plugins/without-database-backup`.
 */
export const KEY_STORE_OPTIONS: SecureStore.SecureStoreOptions = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

/** The phone's key store. It takes names of letters, digits, ".", "-" and "_" only. */
export const phoneKeyStore: KeyValueBackend = limitedKeyStore(
  rememberedKeyStore({
    getItem: (key) => SecureStore.getItemAsync(key, KEY_STORE_OPTIONS),
    setItem: (key, value) => SecureStore.setItemAsync(key, value, KEY_STORE_OPTIONS),
    deleteItem: (key) => SecureStore.deleteItemAsync(key, KEY_STORE_OPTIONS),
  }),
);
