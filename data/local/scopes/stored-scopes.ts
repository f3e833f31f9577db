/*
 * Builds six functions over one text storage from three makers, each bound to one of two keys, so
 * the last and the active scope are kept alike but apart. Changing one never touches the other.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { parseScope, type Scope } from "./scope-store";

export type StoredScopes = {
  rememberScope: (scope: Scope) => Promise<void>;
  forgetLastScope: () => Promise<void>;
  readLastScope: () => Promise<Scope | null>;
  rememberActiveScope: (scope: Scope) => Promise<void>;
  forgetActiveScope: () => Promise<void>;
  readActiveScope: () => Promise<Scope | null>;
};

const ACTIVE_SCOPE_KEY = "tovrek-staff-active-scope";
const LAST_SCOPE_KEY = "tovrek-staff-last-scope";

/** The last and the active scope in a storage of texts: reading and forgetting never fail. */
export function storedScopes(backend: KeyValueBackend): StoredScopes {
  // Writes the two ids alone, whatever else the object carries. A failed write is passed on to the
  // caller, unlike a failed read or removal.
  const remember = (name: string) => (scope: Scope) => backend.setItem(name, JSON.stringify({ accountId: scope.accountId, businessId: scope.businessId }));
  const forget = (name: string) => () => backend.deleteItem(name).catch(() => undefined);
  const read = (name: string) => async () => {
    try {
      // A missing entry is parsed as the text "null", so `parseScope` judges absent and present
      // values alike; broken JSON ends in the catch.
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
