/*
 * Runs the hook against the real account reading, with the server call, the network state and the
 * account binding mocked. What the session has heard is shared between the rendered hooks, so a
 * new session before each test drops what an earlier one left.
 */
import { act, renderHook } from "@testing-library/react-native";
import { establishStaffSession } from "@/api/session-epoch";
import { noteAnswer, noteNoAnswer } from "@/platform/network/silent-connection";
import { useSelectedStaffRole } from "./selected-staff-role";

const mockMe = jest.fn();
jest.mock("@/api/gym-api", () => ({ accountApi: () => ({ me: mockMe }) }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => ({ connected: true }), subscribeNetworkState: () => () => {} }));
jest.mock("@/auth/bind-account", () => ({ bindAccount: jest.fn() }));

const answerWith = (role: string) => mockMe.mockResolvedValue({ account: { id: "staff" }, memberships: [{ business_id: "north", role }] });
const open = async (gym: string | null) => (await renderHook(() => useSelectedStaffRole(gym))).result;

beforeEach(() => {
  mockMe.mockReset();
  establishStaffSession();
});

test("screens share one answer, which a new session asks for anew", async () => {
  answerWith("admin");
  const screens = [await open("north"), await open("north"), await open("south"), await open(null)];
  // South has no membership and null names no gym, so both give null without a second server call.
  expect([screens.map(({ current }) => current), mockMe.mock.calls.length]).toEqual([["admin", "admin", null, null], 1]);
  answerWith("reception");
  establishStaffSession();
  expect([(await open("north")).current, mockMe.mock.calls.length]).toEqual(["reception", 2]);
});

test("a role that could not be read is there as soon as the server answers again", async () => {
  mockMe.mockRejectedValue(new TypeError("no network"));
  const role = await open("north");
  expect(role.current).toBeNull();
  answerWith("owner");
  // A connection that falls silent and then answers makes the open screen ask again; the test
  // renders nothing anew.
  await act(async () => {
    noteNoAnswer("any");
    noteAnswer("any");
  });
  expect(role.current).toBe("owner");
});
