/*
 * Checks who gets into a gym, and whether by the server's answer or by the scope this phone
 * remembers. The server call and the phone's storage are mocked, while the session and the waiting
 * for a silent connection are real. The first tests cover answers that come at once; the last
 * group uses fake time for answers that come later than the wait allows.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { endStaffSession, establishStaffSession } from "@/api/session-epoch";
import { confirmOnlineSessionAccount } from "@/data/local/scopes/scope-wipes";
import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { noteAnswer, PATIENCE_MS } from "@/platform/network/silent-connection";
import { useGymAccess, useScopeAccess } from "./use-gym-access";

const mockMe = jest.fn();
jest.mock("@/api/gym-api", () => ({ accountApi: () => ({ me: mockMe }) }));
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => {} }));
jest.mock("@/data/local/scopes/scope-wipes", () => ({ confirmOnlineSessionAccount: jest.fn(async () => undefined) }));
jest.mock("@/data/outbox/outbox-db", () => ({ readScopeForBusiness: jest.fn() }));

const lastScope = jest.mocked(readScopeForBusiness);
const memberOf = (...gyms: string[]) => ({ account: { id: "staff" }, memberships: gyms.map((business_id) => ({ business_id, role: "reception" })) });

beforeEach(() => {
  // A new session drops the account heard in the test before, and no gym is remembered unless the
  // test says so.
  establishStaffSession();
  lastScope.mockResolvedValue(null);
});
// The late-answer tests switch to fake timers, under which the waiting of other tests would stand
// still.
afterEach(() => jest.useRealTimers());

test.each([
  { rule: "a member of the gym works live", answer: memberOf("north"), state: { status: "ready", accountId: "staff", online: true } },
  { rule: "others do not get in", answer: memberOf(), state: { status: "denied" } },
  { rule: "nor does whom the server refuses", answer: { status: 403 }, last: true, state: { status: "denied" } },
  { rule: "without a server the phone's last gym opens", answer: { status: 503 }, last: true, state: { status: "ready", accountId: "staff", online: false } },
  { rule: "and no other", answer: new TypeError("no network"), state: { status: "failed" } },
])("$rule", async ({ answer, last, state }) => {
  // A remembered gym is there in the refusal case too, which shows that a 403 does not fall back
  // to it.
  if (last) lastScope.mockResolvedValue({ accountId: "staff", businessId: "north" });
  mockMe.mockImplementation(async () => {
    if (!("account" in answer)) throw answer;
    return answer;
  });
  const { result } = await renderHook(() => useScopeAccess("north"));
  await waitFor(() => expect(result.current).toEqual(state));
});

test("an answer that a sign-out has overtaken binds the phone to nobody", async () => {
  // Cleared because the tests before may have bound an account through the same mock.
  const bind = jest.mocked(confirmOnlineSessionAccount).mockClear();
  mockMe.mockImplementation(async () => {
    // The session ends while the answer is on its way, so the answer belongs to a session that is
    // over.
    endStaffSession();
    return memberOf();
  });
  const { result } = await renderHook(() => useScopeAccess("north"));
  await waitFor(() => expect(result.current).toEqual({ status: "denied" }));
  expect(bind).not.toHaveBeenCalled();
});

describe("where every answer takes longer than anybody waits", () => {
  const LATE_MS = PATIENCE_MS * 2;
  const open = async () => {
    jest.useFakeTimers();
    mockMe.mockClear().mockImplementation(async () => {
      await new Promise((resolve) => setTimeout(resolve, LATE_MS));
      // As the network layer does when the first bytes arrive.
      noteAnswer("any");
      return memberOf("north");
    });
    const { result } = await renderHook(() => ({ gym: useGymAccess("north").access, form: useScopeAccess("north") }));
    const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
    // Goes just beyond the wait, while the server answer is still outstanding.
    await pass(PATIENCE_MS + 10);
    return { result, pass };
  };

  test("a phone with a copy opens from it, and the late answer takes over, but not in an open form", async () => {
    lastScope.mockResolvedValue({ accountId: "staff", businessId: "north" });
    const { result, pass } = await open();
    expect(result.current).toMatchObject({ gym: { status: "open", online: false, role: null }, form: { status: "ready", online: false } });
    // Brings the time to 10 ms past LATE_MS, so the late answer has arrived.
    await pass(LATE_MS - PATIENCE_MS);
    // The gym moves to the live answer with its role; the form stays offline, as it began.
    expect(result.current).toMatchObject({ gym: { status: "open", online: true, role: "reception" }, form: { status: "ready", online: false } });
    // Both hooks share one request, and the late answer is taken from it without asking again.
    expect(mockMe).toHaveBeenCalledTimes(1);
  });

  test("a phone without one gets in all the same", async () => {
    const { result, pass } = await open();
    // With no copy to open, the check goes on waiting and does not fail.
    expect(result.current.gym).toBeNull();
    await pass(LATE_MS - PATIENCE_MS);
    expect(result.current.gym).toMatchObject({ status: "open", online: true });
  });
});
