/*
 * Loads the application's configuration under changed environment variables, and checks which
 * values are refused and how a certificate's path is passed on. Each load goes through readConfig;
 * the environment is put back after each test, and the temporary folder is removed at the end.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";

const CERTIFICATE = `-----BEGIN CERTIFICATE-----
MIIBeTCCAR+gAwIBAgIUFR4TWhX3Ce3HEX4/H3ZuKoD+IjAwCgYIKoZIzj0EAwIw
EjEQMA4GA1UEAwwHdXBkYXRlczAeFw0yNjEyMjUxNTQ5MTFaFw0zNjEyMjIxNTQ5
MTFaMBIxEDAOBgNVBAMMB3VwZGF0ZXMwWTATBgcqhkjOPQIBBggqhkjOPQMBBwNC
AARKlWHNunTlCKENPE/p2EWxQLQhTx+jC4auKSpodGIWpSMjxZNyBSSmyqaEJttu
jFCYeziBz4BAL0binYgJznASo1MwUTAdBgNVHQ4EFgQUB4Hu3zJSdDVaEDlkWtNR
Vtay5zYwHwYDVR0jBBgwFoAUB4Hu3zJSdDVaEDlkWtNRVtay5zYwDwYDVR0TAQH/
BAUwAwEB/zAKBggqhkjOPQQDAgNIADBFAiASFPaYLGwnxUAwMxCv3TY7dSwmN67z
uHAINcvuUjXplwIhAMQGhE9K1YctwUquoQRIlR5+5cnO6C6cPyAti/RB5Psv
-----END CERTIFICATE-----
`;

/**
 * readConfig replaces process.env instead of changing this object, so assigning it again undoes
 * the settings of a test.
 */
const { env } = process;
const folder = mkdtempSync(join(tmpdir(), "tovrek-settings-"));
afterEach(() => {
  process.env = env;
});
afterAll(() => rmSync(folder, { recursive: true }));

function readConfig(settings: Record<string, string>) {
  process.env = { ...env, ...settings };
  // The configuration reads its settings while it loads, so a cached module would still hold those
  // of an earlier test.
  jest.resetModules();
  return require("./app.config").default;
}

test.each([
  { setting: "UPDATES_CERTIFICATE", value: "missing.pem" },
  { setting: "UPDATES_CERTIFICATE", value: "assets" },
  { setting: "UPDATES_CERTIFICATE", value: "README.md" },
  { setting: "BUILD_NUMBER", value: "1.5" },
  { setting: "EXPO_PUBLIC_GOOGLE_IOS_URL_SCHEME", value: "tovrek" },
])("$setting=$value is refused by its name, in the one kind of error that a build shows without its stack", ({ setting, value }) => {
  // The thrown error is matched by its name and by the start of its message, which must be the
  // setting itself.
  expect(() => readConfig({ [setting]: value })).toThrow(
    expect.objectContaining({ name: "AssertionError", message: expect.stringMatching(`^${setting} must `) }),
  );
});

test("a certificate is found by its whole path too", () => {
  const file = join(folder, "updates.pem");
  writeFileSync(file, CERTIFICATE);
  const { updates } = readConfig({ UPDATES_URL: "https://updates.example", UPDATES_CERTIFICATE: file });
  // Expo adds it to the project's folder.
  expect(resolve(join(__dirname, updates.codeSigningCertificate))).toBe(file);
});
