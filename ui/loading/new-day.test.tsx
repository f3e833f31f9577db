/*
 * Moves fake time over midnight at the gym and counts how often each kind of read runs. Focus is
 * replaced by a plain effect, so the hooks need no navigation around them.
 */
import { act, renderHook } from "@testing-library/react-native";
import { setGymTimeZone } from "@/ui/text/gym-time-zone";
import { useFocusReload } from "./focus-reload";
import { useOnlineQuery } from "./online-query";

jest.mock("expo-router", () => ({ useFocusEffect: jest.requireActual("react").useEffect }));
jest.mock("@/platform/network/network-state", () => ({ readNetworkState: async () => ({ connected: true }), subscribeNetworkState: () => () => {} }));

const wait = (minutes: number) => act(async () => jest.advanceTimersByTimeAsync(minutes * 60_000));

afterEach(() => {
  jest.useRealTimers();
  setGymTimeZone(undefined);
});

test.each([
  { what: "a live answer", useRead: (read: () => void) => void useOnlineQuery(read, []) },
  { what: "the phone's copy", useRead: useFocusReload },
])("$what of the day before is read again once when midnight comes in the gym", async ({ useRead }) => {
  // 18:25 UTC is 23:55 in Kolkata, five and a half hours ahead. Four minutes on it is 23:59, two
  // more make it 00:01, and twelve hours later no second midnight has come.
  jest.useFakeTimers({ now: new Date("2031-03-10T18:25:00Z") });
  setGymTimeZone("Asia/Kolkata");
  const read = jest.fn();
  await renderHook(() => useRead(read));
  await wait(4);
  const before = read.mock.calls.length;
  await wait(2);
  expect(read).toHaveBeenCalledTimes(before + 1);
  await wait(12 * 60);
  expect(read).toHaveBeenCalledTimes(before + 1);
});
