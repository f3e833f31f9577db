import { act, renderHook } from "@testing-library/react-native";
import { useMemberPass } from "./use-member-pass";

const mockServer = { issue: jest.fn() };
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ memberPasses: mockServer }) }));

const facts = { businessId: "gym", memberId: "m", assignmentId: "a", onIssued: jest.fn() };

test.each([
  { outcome: "a lost answer", error: new TypeError("Network request failed"), told: "The pass may have been issued. Refresh and try again." },
  { outcome: "a refusal", error: { status: 409, code: "CONFLICT" }, told: "The pass was not issued. Refresh and try again." },
])("after $outcome staff are told what is known of the pass", async ({ error, told }) => {
  mockServer.issue.mockRejectedValueOnce(error);
  const { result } = await renderHook(() => useMemberPass({ ...facts, passes: { active: null, events: [], nextCursor: null, serverNow: "" } }));
  await act(async () => result.current.change());
  expect(result.current.error).toBe(told);
});
