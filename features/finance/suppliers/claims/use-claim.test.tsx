/*
 * Runs the claim hook on fake timers over three midnights, to pin down when its prefilled date may
 * follow the calendar.
 */
import { act, renderHook } from "@testing-library/react-native";
import type { SupplierSection } from "@/features/finance/suppliers/use-suppliers-section";
import { RECORD_CLAIM, useClaim } from "./use-claim";

afterEach(() => jest.useRealTimers());

test("midnight changes the date of a claim neither in its open form nor beside what is entered, but before the next one", async () => {
  // In Kolkata this is 23:30 on 10 March, so a step of 24 hours lands at 23:30 on the next gym
  // day.
  jest.useFakeTimers({ now: new Date("2031-03-10T18:00:00Z") });
  const nextDay = () => act(async () => jest.advanceTimersByTimeAsync(24 * 3_600_000));
  const sectionWith = (openSheet: string | null) => ({ context: {}, currency: "INR", timeZone: "Asia/Kolkata", openSheet }) as SupplierSection;
  const { result, rerender } = await renderHook(useClaim, { initialProps: sectionWith(null) });
  await nextDay();
  expect(result.current.incurredOn).toBe("2031-03-11");
  await rerender(sectionWith(RECORD_CLAIM));
  // The gym's day is now 12 March, but the open sheet holds the 11th.
  await nextDay();
  expect(result.current.incurredOn).toBe("2031-03-11");
  await act(async () => result.current.change({ amount: "250" }));
  // The sheet is closed again, so only the typed amount still holds the date.
  await rerender(sectionWith(null));
  await nextDay();
  expect(result.current.incurredOn).toBe("2031-03-11");
});
