/*
 * Pins the names, key shapes and list handling by which a phone finds its scope databases again.
 * The expected hashes and names are written out in full, because a changed result would leave
 * existing files and keys under names that are no longer looked up. Keys go through
 * `secureStorage`, the list of scopes through a fresh memory backend in each test.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { secureStorage } from "@/platform/storage/secure-storage";
import { memoryBackend } from "./memory-scope-io.fixture";
import {
  dbFileName,
  dbKeyStoreKey,
  dbKeyStoreKeyForDbFile,
  fnv1aHex,
  getOrCreateDbKeyHex,
  isKeyHexShape,
  KNOWN_SCOPES_KEY,
  orphanScopeFileNames,
  readDbKeyHex,
  readKnownScopes,
  readKnownScopesStrict,
  registerKnownScope,
  type Scope,
  scopeTag,
  updateKnownScopes,
} from "./scope-store";

const a: Scope = { accountId: "staff", businessId: "a" };
const b: Scope = { accountId: "staff", businessId: "b" };

test("a scope's files keep their names from release to release", () => {
  expect(fnv1aHex("")).toBe("811c9dc5");
  expect(fnv1aHex("é\u{1f600}")).toBe("44cc4da1");
  expect(scopeTag("a", "b")).toBe("28e4c71086c0edd4");
  // The same two halves as above in opposite order, so swapping account and gym gives another tag.
  expect(scopeTag("b", "a")).toBe("86c0edd428e4c710");
  expect(dbFileName("a", "b")).toBe("tovrek-staff-28e4c71086c0edd4.db");
});

test.each([
  { fileName: "tovrek-staff-28e4c71086c0edd4.db", entry: "tovrek-staff-db-key-28e4c71086c0edd4" },
  { fileName: "tovrek-staff-28E4C71086C0EDD4.db", entry: null },
  { fileName: "tovrek-staff-28e4c710.db", entry: null },
  { fileName: "tovrek-staff-known-scopes", entry: null },
])("the key entry of $fileName is $entry", ({ fileName, entry }) => expect(dbKeyStoreKeyForDbFile(fileName)).toBe(entry));

test("files of no known scope are told apart, foreign files are nobody's", () => {
  // The third name has no proper tag, yet its prefix and ending are enough to count it as an
  // orphan; `other.db` has neither the prefix nor a scope.
  const names = [dbFileName("staff", "a"), dbFileName("staff", "b"), "tovrek-staff-odd.db", "other.db"];
  expect(orphanScopeFileNames(names, [a], (scope) => dbFileName(scope.accountId, scope.businessId))).toEqual([names[1], names[2]]);
});

test.each([
  { stored: "of 64 lower-case digits", value: "0123456789abcdef".repeat(4), isKept: true },
  { stored: "in upper case", value: "0123456789ABCDEF".repeat(4), isKept: false },
  { stored: "of 63 digits", value: "a".repeat(63), isKept: false },
])("a stored key $stored: kept $isKept", async ({ value, isKept }) => {
  // All rows write to the same entry. A value of the wrong shape reads as null and is replaced by
  // a new key, which the second `getOrCreateDbKeyHex` must return unchanged.
  await secureStorage.setItem(dbKeyStoreKey("staff", "a"), value);
  expect(await readDbKeyHex("staff", "a")).toBe(isKept ? value : null);
  const key = await getOrCreateDbKeyHex("staff", "a");
  expect(isKeyHexShape(key)).toBe(true);
  expect(key === value).toBe(isKept);
  expect(await getOrCreateDbKeyHex("staff", "a")).toBe(key);
});

describe("the list of known scopes", () => {
  // Even the strict reader gives an empty list for malformed text instead of failing. In the last
  // row the numeric account and the null are dropped, and the extra `x` is stripped from the good
  // element.
  test.each([
    { stored: "an object", text: '{"accountId":"x"}', reads: [] },
    { stored: "no JSON", text: "[", reads: [] },
    { stored: "bad elements among good ones", text: '[{"accountId":1,"businessId":"a"},null,{"accountId":"staff","businessId":"a","x":1}]', reads: [a] },
  ])("reads $stored as what is sound in it", async ({ text, reads }) => {
    const backend = memoryBackend();
    await backend.setItem(KNOWN_SCOPES_KEY, text);
    expect(await readKnownScopesStrict(backend)).toEqual(reads);
  });

  test("a listed scope is not written again", async () => {
    const backend = memoryBackend();
    expect(await registerKnownScope(a, backend)).toEqual({ previous: [], isNew: true });
    expect(await registerKnownScope(b, backend)).toEqual({ previous: [a], isNew: true });
    const setItem = jest.spyOn(backend, "setItem");
    // A copy of the object shows that scopes are compared by their ids. `previous` holds the scope
    // itself here, so callers that go through the others must skip it.
    expect(await registerKnownScope({ ...a }, backend)).toEqual({ previous: [a, b], isNew: false });
    expect(setItem).not.toHaveBeenCalled();
  });

  test("writes made at once lose nothing, and a failed one holds nobody up", async () => {
    const backend = memoryBackend();
    const broken: KeyValueBackend = { ...backend, getItem: () => Promise.reject(new Error("locked")) };
    const failed = registerKnownScope(a, broken);
    // Nothing is awaited between the three calls. The update must see the list that the call
    // before it wrote: `[a]` becomes `[b, a]`. Had both read the empty list, the later write would
    // have dropped `a`.
    const written = [registerKnownScope(a, backend), updateKnownScopes(backend, (current) => [b, ...current])];
    await expect(failed).rejects.toThrow("locked");
    await Promise.all(written);
    expect(await readKnownScopes(backend)).toEqual([b, a]);
    // The same storage error that makes registering reject reads as an empty list here, so an
    // empty result does not prove that no scope is known.
    expect(await readKnownScopes(broken)).toEqual([]);
  });
});
