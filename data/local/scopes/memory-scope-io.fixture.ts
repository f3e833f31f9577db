/*
 * Replaces the phone's key store, database files and stored scopes for tests. One map of keys and
 * one set of file names hold the state, so a test that passes in its own can fill them beforehand
 * and look at them afterwards.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import type { ScopeIo } from "./scope-io";
import { dbFileName, dbKeyStoreKey, dbKeyStoreKeyForDbFile, scopeKeyOf } from "./scope-store";
import { storedScopes } from "./stored-scopes";

/** Keys by scope key, and the names of the database files. */
type Held = { keys?: Map<string, string>; files?: Set<string> };

/**
 * Shared by all fixtures in a test file, so that no two of them hand out the same key.
 */
let keysMade = 0;

/** A `ScopeIo` that keeps everything in memory and knows of files by name alone. */
export function memoryScopeIo({ keys = new Map(), files = new Set() }: Held = {}): ScopeIo {
  const backend = memoryBackend();
  return {
    async getOrCreateKey(scope) {
      const held = keys.get(scopeKeyOf(scope));
      if (held) return { key: held };
      keysMade += 1;
      // 64 lower-case hex digits, as a stored key must have: the seventeenth is 62 zeros and "11".
      const key = keysMade.toString(16).padStart(64, "0");
      keys.set(scopeKeyOf(scope), key);
      return { key };
    },
    readKey: async (scope) => keys.get(scopeKeyOf(scope)) ?? null,
    deleteKey: async (scope) => void keys.delete(scopeKeyOf(scope)),
    deleteFile: async ({ accountId, businessId }) => void files.delete(dbFileName(accountId, businessId)),
    async hasKeyForDbFile(fileName) {
      const keyName = dbKeyStoreKeyForDbFile(fileName);
      // The tag in a file name does not lead back to a scope, so the entry name of each held key
      // is worked out and compared. A name of another shape gives null, which equals none.
      return [...keys.keys()].some((scopeKey) => {
        const [accountId = "", businessId = ""] = scopeKey.split("\n");
        return dbKeyStoreKey(accountId, businessId) === keyName;
      });
    },
    deleteDbFileByName: async (fileName) => void files.delete(fileName),
    knownScopes: backend,
    listDbFiles: async () => [...files],
    ...storedScopes(backend),
  };
}

export function memoryBackend(): KeyValueBackend {
  const items = new Map<string, string>();
  return {
    getItem: async (key) => items.get(key) ?? null,
    setItem: async (key, value) => void items.set(key, value),
    deleteItem: async (key) => void items.delete(key),
  };
}
