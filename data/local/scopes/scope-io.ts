import { deleteStaffDbFile } from "@/data/local/staff-db";
import { deleteDriverDb, listDriverDbFiles } from "@/platform/database/database";
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import { dbKeyStoreKeyForDbFile, deleteDbKey, getOrCreateDbKeyHex, isScopeFileName, parseScope, readDbKeyHex, type Scope } from "./scope-store";

/** The sync engine's way to database keys, database files and stored scopes. */
export type ScopeIo = {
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
  rememberScope: (scope: Scope) => Promise<void>;
  forgetLastScope: () => Promise<void>;
  readLastScope: () => Promise<Scope | null>;
  rememberActiveScope: (scope: Scope) => Promise<void>;
  forgetActiveScope: () => Promise<void>;
  readActiveScope: () => Promise<Scope | null>;
};

const ACTIVE_SCOPE_KEY = "tovrek-staff-active-scope";
const LAST_SCOPE_KEY = "tovrek-staff-last-scope";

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

type StoredScopes = Pick<ScopeIo, "rememberScope" | "forgetLastScope" | "readLastScope" | "rememberActiveScope" | "forgetActiveScope" | "readActiveScope">;

/** The last and the active scope in a storage of texts: reading and forgetting never fail. */
export function storedScopes(backend: KeyValueBackend): StoredScopes {
  const remember = (name: string) => (scope: Scope) => backend.setItem(name, JSON.stringify({ accountId: scope.accountId, businessId: scope.businessId }));
  const forget = (name: string) => () => backend.deleteItem(name).catch(() => undefined);
  const read = (name: string) => async () => {
    try {
      return parseScope(JSON.parse((await backend.getItem(name)) ?? "null"));
    } catch {
      return null;
    }
  };
  return {
    rememberScope: remember(LAST_SCOPE_KEY),
    forgetLastScope: forget(LAST_SCOPE_KEY),
    readLastScope: read(LAST_SCOPE_KEY),
    rememberActiveScope: remember(ACTIVE_SCOPE_KEY),
    forgetActiveScope: forget(ACTIVE_SCOPE_KEY),
    readActiveScope: read(ACTIVE_SCOPE_KEY),
  };
}
