/*
 * Covers three parts of signing in: the cleaning of typed input, the decision whether unsent saves
 * need a warning, and the binding of the phone to an account. The decision is a pure function and
 * is tested as a table; the binding runs against the real session modules with only the account
 * request mocked.
 */
import { endStaffSession } from "@/api/session-epoch";
import { forgetSessionAccount, readSessionAccount } from "@/data/local/scopes/session-account";
import { decideReconciliation, reconcileAfterSignIn } from "./reconcile-after-sign-in";
import { isEmailAddress, normalizeStaffCode } from "./sign-in-input";

const mockMe = jest.fn();
jest.mock("@/api/gym-api", () => ({ accountApi: () => ({ me: mockMe }) }));

test("a pasted code keeps its first six digits", () => {
  // The third text begins with three full-width digits, which are dropped as they are not ASCII,
  // leaving "456".
  expect(["12 3-456", "12345678901", "１２３456"].map(normalizeStaffCode)).toEqual(["123456", "123456", "456"]);
});

test.each([
  ["asha@gym.example", true],
  ["asha@gym", false],
  ["asha@@gym.example", false],
  ["asha@gym.example@x.org", false],
  ["as ha@gym.example", false],
  ["asha@.example", false],
])("the address %s counts: %s", (address, counts) => expect(isEmailAddress(address)).toBe(counts));

const gym = (accountId: string, businessId: string) => ({ accountId, businessId });
/**
 * The total counts saves and the scopes say who holds them, so three saves may share one scope.
 */
const held = (total: number, ...scopes: ReturnType<typeof gym>[]) => ({ total, scopes });

test.each([
  ["nothing is unsent, even when the account is not known", held(0), null, null, { action: "continue" }],
  ["all of it is this account's, of its last gym", held(3, gym("a", "1")), "a", gym("a", "1"), { action: "continue" }],
  ["the last gym was forgotten", held(3, gym("a", "1")), "a", null, { action: "warn", total: 3 }],
  ["another gym holds some too", held(4, gym("a", "1"), gym("a", "2")), "a", gym("a", "1"), { action: "warn", total: 4 }],
  ["another account made it", held(1, gym("b", "1")), "a", gym("a", "1"), { action: "warn", total: 1 }],
  ["it cannot be counted", null, "a", gym("a", "1"), { action: "warn", total: "unknown" }],
])("after a sign-in when %s", (_case, summary, accountId, lastScope, outcome) => expect(decideReconciliation(summary, accountId, lastScope)).toEqual(outcome));

test.each([
  ["while they are signed in", () => undefined, "a"],
  ["after they signed out", endStaffSession, null],
])("the account that the server names binds the phone when it comes %s", async (_case, meanwhile, bound) => {
  // Clears what the case before has bound; otherwise the second one could find "a" left over from
  // the first.
  await forgetSessionAccount();
  mockMe.mockImplementation(async () => {
    // Runs while the account request is still under way, so a sign-out here comes before the
    // server's answer. That late answer must then bind nothing, hence null.
    meanwhile();
    return { account: { id: "a" }, memberships: [] };
  });
  await reconcileAfterSignIn();
  expect(await readSessionAccount()).toBe(bound);
});
