/*
 * Runs the theme preference through reading, writing and resolving, with hand-made stores passed
 * in so that the default `secureStorage` is never called.
 */
import { readThemePreference, resolveThemeScheme, THEME_PREFERENCE_KEY, writeThemePreference } from "./theme-preference";

function storeWith(text: string | null) {
  return { getItem: async () => text, setItem: async () => {} };
}

// The match is case-sensitive, so "Dark" falls back just as unknown text and an empty store do.
test.each([
  ["dark", "dark"],
  ["Dark", "system"],
  ["auto", "system"],
  [null, "system"],
])("a stored %p reads as %p", async (stored, preference) => expect(await readThemePreference(storeWith(stored))).toBe(preference));

test("storage that fails is nobody's problem", async () => {
  const refuse = async () => {
    throw new Error("locked");
  };
  const broken = { getItem: refuse, setItem: refuse };
  expect(await readThemePreference(broken)).toBe("system");
  await expect(writeThemePreference("dark", broken)).resolves.toBeUndefined();
});

test("a choice is stored as it is named", async () => {
  const setItem = jest.fn(async () => {});
  // `setItem` must follow the spread, or the no-op from `storeWith` would replace the mock.
  await writeThemePreference("dark", { ...storeWith(null), setItem });
  expect(setItem).toHaveBeenCalledWith(THEME_PREFERENCE_KEY, "dark");
});

// Without `as const` the preferences widen to `string`, which `resolveThemeScheme` does not
// accept. A null phone scheme is not "dark", hence light.
test.each([
  { preference: "light", phone: "dark", scheme: "light" },
  { preference: "system", phone: "dark", scheme: "dark" },
  { preference: "system", phone: null, scheme: "light" },
] as const)("$preference on a phone that says $phone is $scheme", ({ preference, phone, scheme }) => {
  expect(resolveThemeScheme(preference, phone)).toBe(scheme);
});
