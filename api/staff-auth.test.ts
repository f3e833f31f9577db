/*
 * Checks how the address setting becomes a sign-in configuration or a reason for having none, and
 * what the client does in a build without an address. The tests load the modules with no address
 * set, so staffApi is null here.
 */
import { staffApi, staffRest } from "./staff-api";
import { appScheme, isLoopbackHost, resolveStaffAuthConfig, staffAuthDisabledMessage } from "./staff-auth";

test.each([
  ["https://gym.example/app?x=1#top", "https://gym.example"],
  ["  https://gym.example:443 ", "https://gym.example"],
  ["https://gym.example:8443", "https://gym.example:8443"],
  ["http://localhost:4600", "http://localhost:4600"],
  ["http://127.10.20.30", "http://127.10.20.30"],
  ["http://[::1]:4600", "http://[::1]:4600"],
  [undefined, "missing-api-url"],
  ["   ", "missing-api-url"],
  ["/api", "invalid-api-url"],
  ["gym.example", "invalid-api-url"],
  ["ftp://localhost", "invalid-api-url"],
  ["http://10.0.0.2", "insecure-api-url"],
  ["http://localhost.gym.example", "insecure-api-url"],
])("the API address %p gives %s", (setting, expected) => {
  const config = resolveStaffAuthConfig(setting);
  // Only the origin is kept: path, query, fragment and the default port 443 fall away, while 8443
  // stays.
  expect(config.enabled ? config.apiOrigin : config.reason).toBe(expected);
  if (config.enabled) expect(config.baseURL).toBe(`${expected}/api/v1/auth`);
});

test("only whole loopback addresses count as this machine", () => {
  // Upper case makes no difference, and filter must keep all 4.
  expect(["LOCALHOST", "[::1]", "127.0.0.1", "127.999.0.1"].filter(isLoopbackHost)).toHaveLength(4);
  expect(["127.1", "localhost.", "128.0.0.1", "127.0.0.1.example"].filter(isLoopbackHost)).toEqual([]);
});

test("a build without an address has no client and says why", async () => {
  expect(staffApi).toBeNull();
  await expect(staffRest("/api/v1/legal-acceptance")).rejects.toThrow("Live staff sign-in is unavailable in this build.");
  expect(staffAuthDisabledMessage("missing-api-url")).toBe(
    "This build has no EXPO_PUBLIC_API_URL, so live staff sign-in is disabled. It never falls back to localhost.",
  );
  // A name that every object inherits must not pass for a reason and give back a function.
  expect(staffAuthDisabledMessage("toString")).toBeUndefined();
});

// Of several schemes the first one counts.
test.each([
  [["gym", "old-gym"], "gym"],
  ["", "tovrek"],
  [[], "tovrek"],
])("the configured schemes %j give %s", (configured, scheme) => expect(appScheme(configured)).toBe(scheme));
