/*
 * Checks that the staff session hook replaces an unconfirmed reading by itself. The probe of the
 * server is a mock whose answer a test changes midway, time is faked, and the foreground listeners
 * are gathered in a set, so that a test can let a minute pass or bring the application to the
 * front and then look at the state.
 */
import { act, renderHook } from "@testing-library/react-native";
import { probeStaffSession } from "./staff-session";
import { useStaffSession } from "./use-staff-session";

jest.mock("@/api/staff-auth", () => ({ staffAuth: { enabled: true } }));
/**
 * Jest lifts the mocks above the other code, and its Babel plugin accepts this outside variable in
 * a factory because its name begins with mock.
 */
const mockForeground = new Set<(isInFront: boolean) => void>();
jest.mock("@/platform/device/application-state", () => ({
  isInForeground: () => true,
  subscribeForeground: (listener: () => void) => {
    mockForeground.add(listener);
    return () => mockForeground.delete(listener);
  },
}));
jest.mock("./staff-session", () => ({ probeStaffSession: jest.fn() }));

const probe = jest.mocked(probeStaffSession);
const PERSON = { email: "owner@tovrek.test", name: null };

test.each([
  { found: "no usable answer", first: { kind: "unavailable" } as const },
  { found: "an offline session", first: { kind: "offline", accountId: "staff", ...PERSON } as const },
])("a screen that opened with $found takes the server's word by itself, and then asks no more", async ({ first }) => {
  jest.useFakeTimers();
  probe.mockReset().mockResolvedValue(first);
  const seen = new Set<string>();
  const { result } = await renderHook(() => {
    const session = useStaffSession();
    seen.add(session.state.status);
    return session;
  });
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  probe.mockResolvedValue({ kind: "online", ...PERSON });
  await act(() => jest.advanceTimersByTimeAsync(30_000));
  expect(result.current.state).toEqual({ status: "signed-in", ...PERSON });
  // The offline start gives resolving, signed-in-offline and signed-in. A status that came twice
  // counts once.
  expect(seen.size).toBe(3);
  const asked = probe.mock.calls.length;
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect(probe).toHaveBeenCalledTimes(asked);
  jest.useRealTimers();
});

test("work that goes on offline ends with a fault of the server's only when somebody comes back to the application", async () => {
  jest.useFakeTimers();
  const offline = { kind: "offline", accountId: "staff", ...PERSON } as const;
  probe.mockReset().mockResolvedValueOnce(offline).mockResolvedValue({ kind: "unavailable" });
  const { result } = await renderHook(() => useStaffSession());
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  // The first reading is the one at opening, so more than two means that later ones found the
  // server unavailable and still left the offline state standing.
  expect(probe.mock.calls.length).toBeGreaterThan(2);
  expect(result.current.state.status).toBe("signed-in-offline");
  await act(async () => mockForeground.forEach((tell) => void tell(true)));
  expect(result.current.state.status).toBe("unavailable");
  jest.useRealTimers();
});
