import { act, renderHook } from "@testing-library/react-native";
import type { BusinessProfile } from "@/features/settings/setting-reads";
import { useRename, useTimezoneChange } from "./use-profile-saves";

type Sent = { requestKey: string; name?: string; timezone?: string };

const mockServer = { profile: {}, keys: new Set<string>() };
/** Answers a repeated key with its first outcome; nobody hears of any. */
const mockSet = async ({ requestKey, name, timezone }: Sent) => {
  if (!mockServer.keys.has(requestKey)) mockServer.profile = name ? { name } : { timezone };
  mockServer.keys.add(requestKey);
  throw new TypeError("Network request failed");
};
jest.mock("@/api/gym-api", () => ({
  gymApi: () => ({ businessProfile: { get: async () => mockServer.profile, updateName: mockSet, updateTimezone: mockSet } }),
}));

test.each([
  { field: "name", useForm: useRename },
  { field: "timezone", useForm: useTimezoneChange },
] as const)("an old $field is set once more after another one, although its first answer was lost", async ({ field, useForm }) => {
  mockServer.profile = { [field]: "A" };
  for (const next of ["B", "A", "B"]) {
    const profile = mockServer.profile as BusinessProfile;
    const form = { accountId: "owner", businessId: "gym", profile, amend: () => {}, onBusyChange: () => {}, onSaved: () => {} };
    const { result, unmount } = await renderHook(() => useForm(form));
    await act(async () => result.current.save(next));
    expect(mockServer.profile).toEqual({ [field]: next });
    await unmount();
  }
});
