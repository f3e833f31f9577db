import { act, renderHook } from "@testing-library/react-native";
import type { BusinessProfile } from "@/features/settings/setting-reads";
import { useRename, useTimezoneChange } from "./use-profile-saves";

type Sent = { requestKey: string; name?: string; timezone?: string };

const mockServer = { profile: {}, keys: new Set<string>(), answersAfterMs: 0 };
const mockGet = async () => {
  // Only reads are delayed; writes fail at once.
  if (mockServer.answersAfterMs) await new Promise((resolve) => setTimeout(resolve, mockServer.answersAfterMs));
  return mockServer.profile;
};
/** Answers a repeated key with its first outcome; nobody hears of any. */
const mockSet = async ({ requestKey, name, timezone }: Sent) => {
  // A key seen before leaves the profile as it is, so a write that wrongly reuses an old key shows
  // up as a value that did not change.
  if (!mockServer.keys.has(requestKey)) mockServer.profile = name ? { name } : { timezone };
  mockServer.keys.add(requestKey);
  // Thrown after the value is stored: the write took effect, but the caller sees a network
  // failure.
  throw new TypeError("Network request failed");
};
jest.mock("@/api/gym-api", () => ({
  gymApi: () => ({ businessProfile: { get: mockGet, updateName: mockSet, updateTimezone: mockSet } }),
}));

const FORMS = [
  { field: "name", useForm: useRename },
  { field: "timezone", useForm: useTimezoneChange },
] as const;
const formOf = (profile: object) => ({
  accountId: "owner",
  businessId: "gym",
  profile: profile as BusinessProfile,
  amend: () => {},
  onBusyChange: () => {},
  onSaved: () => {},
});

test.each(FORMS)("an old $field is set once more after another one, although its first answer was lost", async ({ field, useForm }) => {
  mockServer.profile = { [field]: "A" };
  // The first and third rounds both go from A to B. Were the third to reuse the first one's key,
  // the server would ignore it and the profile would stay at A.
  for (const next of ["B", "A", "B"]) {
    // Each round builds a new form from the server's profile, since `amend` does nothing here.
    const form = formOf(mockServer.profile);
    const { result, unmount } = await renderHook(() => useForm(form));
    await act(async () => result.current.save(next));
    expect(mockServer.profile).toEqual({ [field]: next });
    await unmount();
  }
});

test.each(FORMS)("a colleague's $field is not replaced unseen over a slow network, nor where nobody answers what it is", async ({ field, useForm }) => {
  jest.useFakeTimers();
  const { result } = await renderHook(() => useForm(formOf({ [field]: "A" })));
  // Changed after the form was rendered, so the form still takes A for the value in force.
  mockServer.profile = { [field]: "a colleague's" };
  // The clock moves on by 30 seconds each time. A read of 60 seconds has not answered by then and
  // counts as no answer, while one of 20 seconds has, and reveals the colleague's value. The
  // profile must be untouched in both cases.
  for (const [answersAfterMs, told] of [
    [60_000, "Needs internet. Connect to the internet and try again."],
    [20_000, `The ${field} was changed to a colleague's meanwhile. Save again to replace it.`],
  ] as const) {
    mockServer.answersAfterMs = answersAfterMs;
    await act(async () => result.current.save("B"));
    await act(() => jest.advanceTimersByTimeAsync(30_000));
    expect([result.current.status?.message, mockServer.profile]).toEqual([told, { [field]: "a colleague's" }]);
  }
  // Puts the shared server and the real clock back for whatever runs next.
  mockServer.answersAfterMs = 0;
  jest.useRealTimers();
});
