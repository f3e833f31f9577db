import { connect, isOpen, keptWhileGood } from "./browser-connection";
import { deleteOtherKeyParts, newKeyPart, readKeyPart } from "./browser-key-part";
import { settled, stored } from "./browser-store";
import type { KeyValueBackend } from "./key-value-backend";
import { limitedKeyStore, withinLimit } from "./limited-key-store";

type SealedValue = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer };

/** The two halves of the key: one that no script can read out of the browser, and the name of one that can be deleted. */
type Seal = { base: CryptoKey; part: string };

const NAME = "tovrek-gym-secrets";
const SEAL = "seal";

const openedStore = keptWhileGood(openStore, isOpen);
let lastKey: { part: string; key: CryptoKey } | undefined;

/** Small texts in the browser's storage, sealed with a key that no script can read out of the browser. */
export const secureStorage: KeyValueBackend = limitedKeyStore({
  getItem: (name) =>
    inStore("shared", async (store) => {
      const sealed: SealedValue | undefined = await settled(store.transaction("values").objectStore("values").get(name));
      return sealed ? unseal(await readKey(store), name, sealed) : null;
    }),

  setItem: (name, value) =>
    inStore("shared", async (store) => {
      const sealed = await seal(await readKey(store), name, value);
      await write(store, ({ values }) => values.put(sealed, name));
    }),

  deleteItem: (name) => inStore("shared", (store) => write(store, ({ values }) => values.delete(name))),
});

/**
 * A browser keeps what was deleted in its files for long, together with the key. From now on nothing opens it any more; what was
 * not deleted is sealed anew.
 */
export function eraseDeletedItems(): Promise<void> {
  return withinLimit(inStore("exclusive", renewSeal));
}

async function renewSeal(store: IDBDatabase): Promise<void> {
  const values = store.transaction("values").objectStore("values");
  const [names, sealed] = await Promise.all([settled(values.getAllKeys()), settled<SealedValue[]>(values.getAll())]);
  const [key, renewed] = [await readKey(store), await newSeal()];
  const renewedKey = await keyOf(renewed);
  if (!renewedKey) throw new Error("The new key cannot be read");
  const items = await Promise.all(
    names.map(async (id, index) => {
      const name = String(id);
      return [name, await seal(renewedKey, name, await unseal(key, name, sealed[index] as SealedValue))] as const;
    }),
  );
  await write(store, (stores) => {
    for (const [name, value] of items) stores.values.put(value, name);
    stores.keys.put(renewed, SEAL);
  });
  await deleteOtherKeyParts(renewed.part);
}

async function seal(key: CryptoKey, name: string, value: string): Promise<SealedValue> {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  return { iv, data: await crypto.subtle.encrypt(cipher(name, iv), key, new TextEncoder().encode(value)) };
}

async function unseal(key: CryptoKey, name: string, { iv, data }: SealedValue): Promise<string> {
  return new TextDecoder().decode(await crypto.subtle.decrypt(cipher(name, iv), key, data));
}

/** The name is sealed in, so that no value can pass for another. */
function cipher(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: "AES-GCM", iv, additionalData: new TextEncoder().encode(name) };
}

async function newSeal(): Promise<Seal> {
  const base = await crypto.subtle.importKey("raw", crypto.getRandomValues(new Uint8Array(32)), "HKDF", false, ["deriveKey"]);
  return { base, part: await newKeyPart() };
}

async function readKey(store: IDBDatabase): Promise<CryptoKey> {
  const current: Seal = await settled(store.transaction("keys").objectStore("keys").get(SEAL));
  const key = await keyOf(current);
  if (!key) throw new Error("Half of the key is missing");
  return key;
}

/** Null when its other half is gone. */
async function keyOf({ base, part }: Seal): Promise<CryptoKey | null> {
  if (lastKey?.part === part) return lastKey.key;
  const salt = await readKeyPart(part);
  if (!salt) return null;
  const derivation = { name: "HKDF", hash: "SHA-256", salt, info: new Uint8Array() };
  const key = await crypto.subtle.deriveKey(derivation, base, { name: "AES-GCM", length: 256 }, false, ["encrypt", "decrypt"]);
  lastKey = { part, key };
  return key;
}

type Stores = { values: IDBObjectStore; keys: IDBObjectStore };

async function write(store: IDBDatabase, change: (stores: Stores) => void): Promise<void> {
  const transaction = store.transaction(["values", "keys"], "readwrite", { durability: "strict" });
  change({ values: transaction.objectStore("values"), keys: transaction.objectStore("keys") });
  await stored(transaction);
}

/** The key is renewed by one tab while none reads or writes. */
async function inStore<Result>(mode: LockMode, work: (store: IDBDatabase) => Promise<Result>): Promise<Result> {
  const attempt = async (store: IDBDatabase) => (await navigator.locks.request(NAME, { mode }, () => work(store))) as Result;
  const store = await openedStore();
  return attempt(store).catch(async (failure) => {
    if (isOpen(store)) throw failure;
    return attempt(await openedStore());
  });
}

async function openStore(): Promise<IDBDatabase> {
  const request = indexedDB.open(NAME, 1);
  request.onupgradeneeded = () => {
    request.result.createObjectStore("values");
    request.result.createObjectStore("keys");
  };
  const store = await connect(request);
  // Another tab may make its key at the same moment; the one stored first is everybody's.
  await navigator.locks.request(NAME, async () => {
    const kept: Seal | undefined = await settled(store.transaction("keys").objectStore("keys").get(SEAL));
    if (kept && (await keyOf(kept))) return;
    const made = await newSeal();
    await write(store, ({ values, keys }) => {
      // Nothing opens them any more.
      values.clear();
      keys.clear();
      keys.put(made, SEAL);
    });
  });
  return store;
}
