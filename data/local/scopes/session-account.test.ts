/*
 * Checks how the signed-in account and the time of its last online check are stored and read back,
 * with a key-value backend made anew in each test. Malformed content, empty accounts and a failing
 * store must all end in null or in the older value, never in an error.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { memoryBackend } from "./memory-scope-io.fixture";
import {
  forgetSessionAccount,
  isScopeBoundToSessionAccount,
  readLastOnlineValidatedAt,
  readSessionAccount,
  recordOnlineValidation,
  rememberSessionAccount,
  SESSION_LAST_ONLINE_KEY,
} from "./session-account";

// Fractions are cut, so 12.9 reads as 12. A time of 0, a time given as text, an empty account, a
// list and broken JSON all read as no check.
test.each([
  { stored: '{"accountId":"a","atMs":12.9}', reads: { accountId: "a", atMs: 12 } },
  { stored: '{"accountId":"a","atMs":0}', reads: null },
  { stored: '{"accountId":"a","atMs":"12"}', reads: null },
  { stored: '{"accountId":"","atMs":12}', reads: null },
  { stored: '[{"accountId":"a","atMs":12}]', reads: null },
  { stored: "12", reads: null },
  { stored: "{", reads: null },
])("a stored online check $stored reads as $reads", async ({ stored, reads }) => {
  const backend = memoryBackend();
  // Written straight to the key, so that reading faces content of any shape.
  await backend.setItem(SESSION_LAST_ONLINE_KEY, stored);
  expect(await readLastOnlineValidatedAt(backend)).toEqual(reads);
});

test("a check without a time or an account leaves the older one", async () => {
  const backend = memoryBackend();
  await recordOnlineValidation("a", 12.5, backend);
  // Had either of the next two calls been stored, the final read could not give account "a" with
  // 12, which is 12.5 cut.
  await recordOnlineValidation("a", Number.NaN, backend);
  await recordOnlineValidation("", 20, backend);
  expect(await readLastOnlineValidatedAt(backend)).toEqual({ accountId: "a", atMs: 12 });
});

test("an empty account is never remembered and binds no scope", async () => {
  const backend = memoryBackend();
  await rememberSessionAccount("a", backend);
  await rememberSessionAccount("", backend);
  expect(await readSessionAccount(backend)).toBe("a");
  await forgetSessionAccount(backend);
  expect(await readSessionAccount(backend)).toBeNull();
  // The two ids are equal here, so comparing them is not enough: an empty account has to be ruled
  // out by itself.
  expect(isScopeBoundToSessionAccount({ accountId: "", businessId: "gym" }, "")).toBe(false);
});

test("a key store that fails reads as empty and is written to without a fault", async () => {
  const fails = () => Promise.reject(new Error("locked"));
  const broken: KeyValueBackend = { getItem: fails, setItem: fails, deleteItem: fails };
  // These three calls are awaited with no catch, so a rejection from any of them would fail the
  // test.
  await rememberSessionAccount("a", broken);
  await forgetSessionAccount(broken);
  await recordOnlineValidation("a", 1, broken);
  expect([await readSessionAccount(broken), await readLastOnlineValidatedAt(broken)]).toEqual([null, null]);
});
