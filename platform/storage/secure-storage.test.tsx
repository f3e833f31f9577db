/*
 * Checks, with a map in place of the phone's key store, that escaped names stay distinct and that
 * a read without an answer ends in an error.
 */
import { KEY_STORE_LIMIT_MS, limitedKeyStore } from "./limited-key-store";
import { secureStorage } from "./secure-storage";

const mockKeyStore = new Map<string, string>();

jest.mock("expo-secure-store", () => {
  const allowed = (key: string) => {
    if (!/^[\w.-]+$/.test(key)) throw new Error(`Invalid key ${key}`);
    return key;
  };
  return {
    getItemAsync: async (key: string) => mockKeyStore.get(allowed(key)) ?? null,
    setItemAsync: async (key: string, value: string) => mockKeyStore.set(allowed(key), value),
    deleteItemAsync: async (key: string) => mockKeyStore.delete(allowed(key)),
  };
});

test("names that the phone's key store refuses are kept apart from each other and from plain ones", async () => {
  // "a:b" is stored as "a_x3a_b", so the plain name "a_x3a_b" must itself be escaped, to
  // "a_x5f_x3a_x5f_b".
  const names = ["a:b", "a_b", "a_x3a_b", "a__b", "a b", "é", "tovrek_session_data", "tovrek-staff-known-scopes", "_", "a_", "a_xb"];
  for (const name of names) await secureStorage.setItem(name, `value of ${name}`);
  // Reading starts only after the last write: two names that met would show the later value twice.
  expect(await Promise.all(names.map(secureStorage.getItem))).toEqual(names.map((name) => `value of ${name}`));
  // The sign-in library writes under this name by itself.
  expect(mockKeyStore.has("tovrek_session_data")).toBe(true);
  await secureStorage.deleteItem("a:b");
  expect(await secureStorage.getItem("a:b")).toBeNull();
});

test("a key store that never answers fails after a while, so that the application goes on without it", async () => {
  jest.useFakeTimers();
  // The failure is caught before the clock moves, so the rejection has a handler and `read`
  // resolves to the error itself.
  const read = limitedKeyStore({ ...secureStorage, getItem: () => new Promise(() => {}) })
    .getItem("key")
    .catch((failure) => failure);
  await jest.advanceTimersByTimeAsync(KEY_STORE_LIMIT_MS);
  expect(await read).toBeInstanceOf(Error);
  jest.useRealTimers();
});
