/*
 * Tests two pure steps of going on without a network: reading the session kept on the phone, and
 * deciding from it and the last check by the server whether work may continue. Time is passed in
 * as a fact, so the limits can be tried to the millisecond.
 */
import { parseCachedOfflineSession } from "@/api/cached-session";
import { decideOfflineSession, type OfflineSessionFacts } from "./staff-offline-session";

const NOW = Date.parse("2031-03-10T12:00:00Z");
const DAY = 86_400_000;

/**
 * These facts sit right at the limits: the session ends one millisecond from now and the last
 * check is exactly seven days old. Each case below changes one of them.
 */
const SOUND: OfflineSessionFacts = {
  networkError: true,
  storedAccountId: "a",
  cached: { accountId: "a", email: "asha@gym.example", name: null, expiresAtMs: NOW + 1 },
  lastOnlineValidation: { accountId: "a", atMs: NOW - 7 * DAY },
  nowMs: NOW,
};

// The age of the check is now minus its time. A check at NOW + 300,000 gives -300,000, which is
// just allowed; one millisecond more is refused.
test.each<[string, Partial<OfflineSessionFacts>, boolean]>([
  ["seven days after the last check exactly", {}, true],
  ["a moment later", { lastOnlineValidation: { accountId: "a", atMs: NOW - 7 * DAY - 1 } }, false],
  ["with a clock that was five minutes ahead", { lastOnlineValidation: { accountId: "a", atMs: NOW + 300_000 } }, true],
  ["with one that was further ahead", { lastOnlineValidation: { accountId: "a", atMs: NOW + 300_001 } }, false],
  ["when the session ends this moment", { cached: { ...SOUND.cached!, expiresAtMs: NOW } }, false],
  ["when the server answered", { networkError: false }, false],
  ["for another account than the remembered one", { storedAccountId: "b" }, false],
  ["when another account was checked last", { lastOnlineValidation: { accountId: "b", atMs: NOW } }, false],
])("work goes on offline %s", (_case, facts, goesOn) => expect(decideOfflineSession({ ...SOUND, ...facts }).offline).toBe(goesOn));

test("a kept session is read in both forms of its expiry, and not at all when something is missing", () => {
  const kept = { user: { id: "a", email: "", name: "Asha" }, session: { id: "s", expiresAt: "2031-03-10T12:00:00Z" } };
  const read = { accountId: "a", email: null, name: "Asha", expiresAtMs: NOW };
  expect(parseCachedOfflineSession(JSON.stringify(kept))).toEqual(read);
  expect(parseCachedOfflineSession(JSON.stringify({ ...kept, session: { id: "s", expiresAt: NOW } }))).toEqual(read);
  // Each of these must give null instead of throwing, including text that is not JSON.
  for (const broken of [null, "", "{", "[]", JSON.stringify({ ...kept, session: { id: "s" } }), JSON.stringify({ ...kept, user: {} })]) {
    expect(parseCachedOfflineSession(broken)).toBeNull();
  }
});
