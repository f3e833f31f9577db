/*
 * Tests the pure parts of a check-in and the store that keeps an attempt: how errors become
 * failure kinds, how the reducer moves on, which branch is preselected, and how a note is written,
 * read and cleared. The reducer cases start from states with branch "a" and key "1", so a "2" in
 * the result shows that a new attempt has begun.
 */
import { secureStorage } from "@/platform/storage/secure-storage";
import { createLiveCheckInAttemptStore } from "./check-in-attempt-store";
import { type CheckInAction, type CheckInState, checkInDefaultBranch, checkInReducer, type RecordedVisit, startCheckIn } from "./check-in-state";
import { failureKind } from "./failure-kind";

// The kind may come from statusCode, code or status, and an error with none of them is
// "unavailable". So are 408 and 500, because they leave open whether the call took effect.
test.each([
  [{ statusCode: 404 }, "not-found"],
  [{ code: "TOO_MANY_REQUESTS" }, "rate-limited"],
  [{ status: 500, code: "INTERNAL_SERVER_ERROR" }, "unavailable"],
  [{ status: 408 }, "unavailable"],
  [new TypeError("Failed to fetch"), "unavailable"],
  ["offline", "unavailable"],
])("%j is %s", (error, kind) => expect(failureKind(error)).toBe(kind));

/**
 * The reducer passes the visit on without looking into it, so an id is enough.
 */
const VISIT = { id: "visit" } as RecordedVisit;
const saving: CheckInState = { status: "saving", branchId: "a", requestKey: "1", saved: null };
const failed: CheckInState = { ...saving, status: "failed", problem: "unavailable", message: "no" };
const recorded: CheckInState = { ...saving, status: "recorded", visit: VISIT };

// When the failed attempt is submitted, the result must equal the saving state exactly: the
// reducer rebuilds it from branch, key and note, which drops the old problem and message.
test.each<{ rule: string; state: CheckInState; action: CheckInAction; next: CheckInState }>([
  { rule: "the chosen branch tapped again keeps the key", state: startCheckIn("a", "1"), action: choose("a"), next: startCheckIn("a", "1") },
  { rule: "another branch is another attempt", state: failed, action: choose("b"), next: startCheckIn("b", "2") },
  { rule: "nothing changes the branch of an attempt on its way", state: saving, action: choose("b"), next: saving },
  { rule: "a failed attempt goes out again under its key", state: failed, action: { type: "submit" }, next: saving },
  {
    rule: "a late failure does not undo a recorded visit",
    state: recorded,
    action: { type: "failed", problem: "unavailable", message: "late" },
    next: recorded,
  },
  {
    rule: "another visit may start without a branch",
    state: recorded,
    action: { type: "recordAnother", branchId: "", requestKey: "2" },
    next: startCheckIn("", "2"),
  },
])("$rule", ({ state, action, next }) => expect(checkInReducer(state, action)).toEqual(next));

/**
 * Offers key "2" with each choice. The reducer takes it only when the branch really changes:
 * choosing "a" again keeps "1", and choosing "b" after a failure gives "2".
 */
function choose(branchId: string): CheckInAction {
  return { type: "chooseBranch", branchId, requestKey: "2" };
}

test("only a gym with one branch chooses by itself", () => {
  const [a, b] = [
    { id: "a", name: "A" },
    { id: "b", name: "B" },
  ];
  // Two branches without a preference give no choice, and a preferred branch from the list is
  // taken. A single branch is chosen even when the preferred id "gone" is not in the list.
  expect([checkInDefaultBranch([a, b]), checkInDefaultBranch([a, b], "b"), checkInDefaultBranch([a], "gone"), checkInDefaultBranch([])]).toEqual([
    "",
    "b",
    "a",
    "",
  ]);
});

describe("a saved attempt", () => {
  const store = createLiveCheckInAttemptStore(secureStorage);
  const owner = ["account", "gym", "local:addMember-1"] as const;
  // The capitals in the branch id and the spaces around the key show two treatments: the id comes
  // back in lower case, the key unchanged. A trimmed key would be a different key, and a retry
  // under it would no longer be the same request.
  const attempt = { branchId: "0B0E8C1A-3C0D-4F5A-9D1B-1E2F3A4B5C6D", requestKey: " checkin-1 ", expectedAssignmentId: "0b0e8c1a-3c0d-4f5a-9d1b-1e2f3a4b5c6e" };

  test("comes back with its key as written, also for a member who is not sent yet, until it is cleared", async () => {
    await store.write(...owner, attempt);
    expect(await store.read(...owner)).toEqual({ ...attempt, branchId: attempt.branchId.toLowerCase() });
    expect(await store.read("account", "gym", "another")).toBeNull();
    await store.clear(...owner);
    expect(await store.read(...owner)).toBeNull();
  });

  test.each([
    ["an id that no server gives", JSON.stringify({ ...attempt, branchId: "00000000-0000-0000-0000-000000000000" })],
    ["an empty key", JSON.stringify({ ...attempt, requestKey: "" })],
    ["no record", "null"],
    ["no JSON", "{"],
  ])("is refused and left alone when it holds %s", async (_case, text) => {
    // Written past the store, under the name the store builds from account, gym and member. If
    // that scheme changed, the store would find nothing here and give null instead of rejecting.
    await secureStorage.setItem("tovrek_live_visit_account_gym_member", text);
    await expect(store.read("account", "gym", "member")).rejects.toThrow();
    // The text has to outlive the refusal. If it were removed, the next read would give null, as
    // if no attempt were open, and another visit could start under a new key.
    expect(await secureStorage.getItem("tovrek_live_visit_account_gym_member")).toBe(text);
  });
});
