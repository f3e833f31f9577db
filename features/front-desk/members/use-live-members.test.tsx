/*
 * Runs useLiveMembers against a mocked API and checks how it pages: the cursor and limit of a
 * request, where the list stops and what a failure does. Answers are queued before the list opens,
 * since opening already takes the first one.
 */
import { act, renderHook } from "@testing-library/react-native";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { useLiveMembers } from "./use-live-members";

/**
 * Jest lifts jest.mock above the imports and lets a factory use outer variables only if their
 * names begin with "mock".
 */
const mockList = jest.fn();
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => {} }));
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ members: { list: mockList } }) }));

/**
 * Runs on through all tests, so that no two pages share an id.
 */
let lastId = 0;
const page = (count: number, nextCursor: string | null) => ({ members: Array.from({ length: count }, () => ({ id: `m${lastId++}` })), nextCursor });

const openList = async () =>
  (await renderHook(() => useLiveMembers({ businessId: "gym", online: true, query: "", segment: "expiring", branchId: null, hasStandIn: false }))).result;

// mockReset also drops queued answers, which would otherwise reach the next test.
beforeEach(() => mockList.mockReset());

test("pages stop at 250 members, and the last one asks only for what has room", async () => {
  mockList.mockResolvedValueOnce(page(25, "c0"));
  const list = await openList();
  expect(mockList).toHaveBeenLastCalledWith({ status: "active", membership: "expiring_soon", limit: 25 });
  // One page is short: 240 members are shown after nine more.
  for (const [index, count] of [15, 25, 25, 25, 25, 25, 25, 25, 25].entries()) {
    mockList.mockResolvedValueOnce(page(count, `c${index + 1}`));
    await act(() => list.current.loadMoreOnline());
  }
  // 25 from the opening, then 15 and eight times 25 make 240. Ten are left up to 250, so the limit
  // falls from 25 to 10.
  mockList.mockResolvedValueOnce(page(10, "on"));
  // A second tap comes before the list is drawn anew.
  await act(() => Promise.all([list.current.loadMoreOnline(), list.current.loadMoreOnline()]));
  expect(mockList).toHaveBeenLastCalledWith({ cursor: "c9", status: "active", membership: "expiring_soon", limit: 10 });
  await act(() => list.current.loadMoreOnline());
  // One opening, nine pages and one request for the double tap make eleven; the call after the
  // limit asked for nothing.
  expect(mockList).toHaveBeenCalledTimes(11);
  // The cursor is still there: the limit ended the list, not the server.
  expect([list.current.members?.length, list.current.hasCursor]).toEqual([250, true]);
});

test("a page that failed is asked for again; a refusal has the access checked anew", async () => {
  mockList.mockResolvedValueOnce(page(25, "c0")).mockRejectedValueOnce({ status: 500 }).mockRejectedValueOnce({ status: 403 });
  const list = await openList();
  const epoch = getStaffSessionEpoch();
  await act(() => list.current.loadMoreOnline());
  expect([list.current.more, getStaffSessionEpoch()]).toEqual(["failed", epoch]);
  await act(() => list.current.loadMoreOnline());
  // Call 0 opened the list and call 1 failed. Call 2 repeats its arguments, so the failure did not
  // move the cursor.
  expect(mockList.mock.calls[2]).toEqual(mockList.mock.calls[1]);
  // The 500 left the epoch alone; the 403 raised it by one.
  expect(getStaffSessionEpoch()).toBe(epoch + 1);
});
