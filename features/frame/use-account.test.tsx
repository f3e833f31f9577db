/*
 * Checks what a screen shows before and after its own account read fails, when the session already
 * knows an account. Each case first lets one read succeed, then opens the hook on a read that is
 * held back, and at last rejects it.
 */
import { renderHook, waitFor } from "@testing-library/react-native";
import { establishStaffSession } from "@/api/session-epoch";
import { askForAccount } from "@/auth/read-account";
import { useAccount } from "./use-account";

const mockMe = jest.fn();
/**
 * The mocked network hands out this same object, so a case sets the connection by changing its
 * field.
 */
const mockNetwork = { connected: true };
jest.mock("@/api/gym-api", () => ({ accountApi: () => ({ me: mockMe }) }));
jest.mock("@/auth/bind-account", () => ({ bindAccount: jest.fn() }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => mockNetwork, subscribeNetworkState: () => () => {} }));

const ACCOUNT = { account: { id: "staff" }, memberships: [] };

test.each([
  { rule: "one lost answer takes nothing away", failure: new TypeError("lost"), connected: true, shown: { ok: true, data: ACCOUNT } },
  { rule: "a phone without a connection says so", failure: new TypeError("no network"), connected: false, shown: { ok: false, kind: "unavailable" } },
  { rule: "a refusal counts at once", failure: { status: 403 }, connected: true, shown: { ok: false, kind: "forbidden" } },
])("a screen begins with what this session has heard: $rule", async ({ failure, connected, shown }) => {
  establishStaffSession();
  mockMe.mockResolvedValueOnce(ACCOUNT);
  await askForAccount();
  mockNetwork.connected = connected;
  // Held back so that the known account can be seen on screen while the read is still under way.
  const answer = Promise.withResolvers<never>();
  mockMe.mockReturnValueOnce(answer.promise);
  const { result } = await renderHook(() => useAccount());
  expect(result.current).toMatchObject({ status: "ready", data: { ok: true, data: ACCOUNT } });
  answer.reject(failure);
  await waitFor(() => expect(result.current).toMatchObject({ status: "ready", data: shown }));
});
