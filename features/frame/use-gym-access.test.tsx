import { act, renderHook } from "@testing-library/react-native";
import { answeredSoon, noteAnswer, PATIENCE_MS } from "@/platform/network/silent-connection";
import { readMeSoon } from "./read-me";
import { useGymAccess } from "./use-gym-access";

jest.mock("./read-me", () => ({ readMeSoon: jest.fn() }));
jest.mock("@/data/local/scope-wipes", () => ({ confirmOnlineSessionAccount: async () => undefined }));
jest.mock("@/data/outbox/outbox-db", () => ({ readScopeForBusiness: async () => ({ accountId: "staff", businessId: "gym" }) }));

afterEach(() => jest.useRealTimers());

test("a gym opened from the copy for want of a quick answer is the server's again once it answers", async () => {
  jest.useFakeTimers();
  const data = { account: { id: "staff" }, memberships: [{ business_id: "gym", role: "reception" }] };
  jest.mocked(readMeSoon).mockResolvedValueOnce({ ok: false, kind: "unavailable" });
  jest.mocked(readMeSoon).mockResolvedValueOnce({ ok: true, data } as Awaited<ReturnType<typeof readMeSoon>>);
  answeredSoon(new Promise(() => {})).catch(() => undefined);
  await jest.advanceTimersByTimeAsync(PATIENCE_MS);

  const { result } = await renderHook(() => useGymAccess("gym"));
  expect(result.current.access).toMatchObject({ status: "open", online: false, role: null });
  await act(async () => noteAnswer());
  expect(result.current.access).toMatchObject({ status: "open", online: true, role: "reception" });
});
