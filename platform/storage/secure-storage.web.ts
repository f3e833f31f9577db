import { settled, stored } from "./browser-store";
import type { KeyValueBackend } from "./key-value-backend";
import { limitedKeyStore } from "./limited-key-store";

type SealedValue = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer };

const KEY_NAME = "key";

let opened: Promise<{ store: IDBDatabase; key: CryptoKey }> | undefined;

/** Small texts in the browser's storage, sealed with a key that no script can read out of the browser. */
export const secureStorage: KeyValueBackend = limitedKeyStore({
  async getItem(name) {
    const { store, key } = await open();
    const sealed: SealedValue | undefined = await settled(store.transaction("values").objectStore("values").get(name));
    if (!sealed) return null;
    return new TextDecoder().decode(await crypto.subtle.decrypt(cipher(name, sealed.iv), key, sealed.data));
  },

  async setItem(name, value) {
    const { store, key } = await open();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(cipher(name, iv), key, new TextEncoder().encode(value));
    await write(store, (values) => values.put({ iv, data } satisfies SealedValue, name));
  },

  async deleteItem(name) {
    const { store } = await open();
    await write(store, (values) => values.delete(name));
  },
});

/** The name is sealed in, so that no value can pass for another. */
function cipher(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: "AES-GCM", iv, additionalData: new TextEncoder().encode(name) };
}

async function write(store: IDBDatabase, change: (values: IDBObjectStore) => void): Promise<void> {
  const transaction = store.transaction("values", "readwrite", { durability: "strict" });
  change(transaction.objectStore("values"));
  await stored(transaction);
}

function open() {
  opened ??= openStore();
  opened.catch(() => {
    opened = undefined;
  });
  return opened;
}

async function openStore() {
  const request = indexedDB.open("tovrek-gym-secrets", 1);
  request.onupgradeneeded = () => {
    request.result.createObjectStore("values");
    request.result.createObjectStore("keys");
  };
  const store = await settled(request);
  // Another tab may make its key at the same moment; the one stored first is everybody's.
  const made = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, ["encrypt", "decrypt"]);
  const transaction = store.transaction("keys", "readwrite", { durability: "strict" });
  const keys = transaction.objectStore("keys");
  const kept: CryptoKey | undefined = await settled(keys.get(KEY_NAME));
  if (!kept) keys.put(made, KEY_NAME);
  await stored(transaction);
  return { store, key: kept ?? made };
}
