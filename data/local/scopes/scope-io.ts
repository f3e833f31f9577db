import { deleteStaffDbFile } from "@/data/local/staff-db";
import { deleteDriverDb, listDriverDbFiles } from "@/platform/database/database";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import { dbKeyStoreKeyForDbFile, deleteDbKey, getOrCreateDbKeyHex, isScopeFileName, readDbKeyHex, type Scope } from "./scope-store";
import { type StoredScopes, storedScopes } from "./stored-scopes";

/** The sync engine's way to database keys, database files and stored scopes. */
export type ScopeIo = StoredScopes & {
  getOrCreateKey: (scope: Scope) => Promise<{ key: string }>;
  readKey: (scope: Scope) => Promise<string | null>;
  deleteKey: (scope: Scope) => Promise<void>;
  deleteFile: (scope: Scope) => Promise<void>;
  hasKeyForDbFile: (fileName: string) => Promise<boolean>;
  deleteDbFileByName: (fileName: string) => Promise<void>;
  /** Also holds the loss records, the session account and the last online check. */
  knownScopes: KeyValueBackend;
  /** The scope databases on the phone; null when they cannot be listed. */
  listDbFiles: () => Promise<string[] | null>;
};

const deviceScopeIo: ScopeIo = {
  getOrCreateKey: async ({ accountId, businessId }) => ({ key: await getOrCreateDbKeyHex(accountId, businessId) }),
  readKey: ({ accountId, businessId }) => readDbKeyHex(accountId, businessId),
  deleteKey: ({ accountId, businessId }) => deleteDbKey(accountId, businessId),
  deleteFile: ({ accountId, businessId }) => deleteStaffDbFile(accountId, businessId),
  async hasKeyForDbFile(fileName) {
    const keyName = dbKeyStoreKeyForDbFile(fileName);
    if (!keyName) return false;
    // A key store that does not answer may well hold the key.
    return secureStorage.getItem(keyName).then(Boolean, () => true);
  },
  deleteDbFileByName: deleteDriverDb,
  knownScopes: secureStorage,
  listDbFiles: () =>
    listDriverDbFiles().then(
      (names) => names.filter(isScopeFileName),
      () => null,
    ),
  ...storedScopes(secureStorage),
};

export function ioOrDefault(io?: ScopeIo): ScopeIo {
  return io ?? deviceScopeIo;
}
