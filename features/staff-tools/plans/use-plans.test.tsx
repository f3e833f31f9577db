/*
 * Switches branch coverage three times against a small fake server, with a fresh screen for every
 * round. The server's state lives in mockServer and outlasts the screens, as do the request keys
 * it has seen.
 */
import { act, renderHook } from "@testing-library/react-native";
import { usePlans } from "./use-plans";

const mockServer = { isOn: true, isLost: false, sent: [] as { enabled: boolean; requestKey: string }[] };
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => ({}), subscribeNetworkState: () => () => {} }));
jest.mock("@/api/gym-api", () => ({
  gymApi: () => ({
    branches: { list: async () => [] },
    membershipPlans: {
      list: async () => ({ plans: [], branchPlansEnabled: mockServer.isOn }),
      setBranchPlans: async (wanted: { enabled: boolean; requestKey: string }) => {
        // The server answers a repeated key with its first outcome.
        if (!mockServer.sent.some(({ requestKey }) => requestKey === wanted.requestKey)) mockServer.isOn = wanted.enabled;
        // Noted before the loss is thrown: the server has changed although the caller gets no
        // answer.
        mockServer.sent.push(wanted);
        if (mockServer.isLost) throw new TypeError("Network request failed");
        return { enabled: wanted.enabled };
      },
    },
  }),
}));

test("a switch whose first answer was lost is switched off again after it was on, also from a screen that is opened anew", async () => {
  // Coverage goes from on to off, to on and to off again. If the third round reused the first
  // one's key, the server would leave coverage on.
  for (const isLost of [true, true, false]) {
    const { result, unmount } = await renderHook(() => usePlans({ accountId: "owner", businessId: "gym" }));
    const { isOn } = mockServer;
    mockServer.isLost = isLost;
    await act(async () => result.current.switchBranchPlans(isOn));
    expect(mockServer.isOn).toBe(!isOn);
    await unmount();
  }
});
