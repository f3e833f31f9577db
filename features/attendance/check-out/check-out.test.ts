/*
 * Tests how check-out errors are classified and how attempts are stored, with a Map standing in
 * for the device's storage. The store cases cover ownership, clearing and unreadable entries.
 */
import type { KeyValueBackend } from "@/platform/storage/key-value-backend";
import { createLiveCheckOutAttemptStore } from "./check-out-attempt-store";
import { classifyCheckOutFailure } from "./check-out-failure";

// The errors come in different shapes: status, statusCode, code or a plain Error. The rows with
// 429 and 503 carry the message "forbidden" to show that the status outweighs the text.
test.each([
  { rule: "a visit that somebody else checked out", error: { status: 409, data: { error: "The visit is Already Checked Out." } }, kind: "already-checked-out" },
  { rule: "any other conflict", error: { code: "CONFLICT" }, kind: "key-conflict" },
  { rule: "a visit of another gym", error: { statusCode: 404 }, kind: "visit-not-found" },
  { rule: "too many requests", error: { status: 429, message: "forbidden" }, kind: "rate-limited" },
  { rule: "a server out of order", error: { status: 503, message: "forbidden" }, kind: "unavailable" },
  { rule: "no answer", error: new Error("The server did not answer"), kind: "unavailable" },
])("$rule counts as $kind", ({ error, kind }) => expect(classifyCheckOutFailure(error)).toBe(kind));

const OWNER = ["account", "gym", "local:checkin-1"] as const;

function storeHolding(text: string | null) {
  // The entry name is spelled out, not derived, so a changed prefix or id order makes the
  // rejection cases below fail: they would find nothing and resolve to null.
  const entries = new Map(text === null ? [] : [["tovrek_live_checkout_account_gym_local:checkin-1", text]]);
  const storage: KeyValueBackend = {
    getItem: async (key) => entries.get(key) ?? null,
    setItem: async (key, value) => void entries.set(key, value),
    deleteItem: async (key) => void entries.delete(key),
  };
  return createLiveCheckOutAttemptStore(storage);
}

test("an attempt belongs to its account, gym and visit until it is cleared", async () => {
  const store = storeHolding(null);
  const ofVisit = store.forVisit(...OWNER);
  await ofVisit.write({ requestKey: "checkout-1" });
  await expect(store.read(...OWNER)).resolves.toEqual({ requestKey: "checkout-1" });
  await expect(store.read("account", "other gym", OWNER[2])).resolves.toBeNull();
  await ofVisit.clear();
  await expect(ofVisit.read()).resolves.toBeNull();
});

// "[]", "null" and "{}" parse but hold no key, checkout-1 without quotes is not JSON, and the last
// key has 129 characters, one too many.
test.each(["[]", "null", "{}", "checkout-1", JSON.stringify({ requestKey: "k".repeat(129) })])("an entry %s is no attempt, and not none either", async (text) =>
  expect(storeHolding(text).read(...OWNER)).rejects.toThrow(),
);
