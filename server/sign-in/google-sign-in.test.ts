/*
 * Signs in with home-made Google ID tokens at a running test server and checks which are accepted
 * and what is stored afterwards. One key pair plays Google: its private half signs the tokens, and
 * a replaced fetch serves its public half as Google's key set. Requests to other addresses, the
 * test server's included, still go through the real fetch.
 */
import { generateKeyPairSync, sign } from "node:crypto";
import { startTestServer, type TestServer } from "@/server/testing/test-server";

const CLIENT = "gym.apps.googleusercontent.com";
const google = generateKeyPairSync("rsa", { modulusLength: 2048 });
/**
 * Signatures made with this key are well formed but do not match the published one.
 */
const stranger = generateKeyPairSync("rsa", { modulusLength: 2048 });

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer({ googleClientIds: [CLIENT] });
  // Taken before the spy is set; calling the global fetch inside the mock would call the mock
  // again.
  const really = globalThis.fetch;
  // Only Google's public keys are made up.
  jest.spyOn(globalThis, "fetch").mockImplementation(async (address, options) => {
    if (!String(address).includes("googleapis.com")) return really(address, options);
    // The "kid" must equal the one in the header that idToken writes, as it tells which key to
    // check with.
    return Response.json({ keys: [{ ...google.publicKey.export({ format: "jwk" }), kid: "key", alg: "RS256", use: "sig" }] });
  });
});
afterAll(async () => {
  jest.restoreAllMocks();
  await server.close();
});

/**
 * The signature covers exactly the encoded header and payload joined by a dot. Given claims
 * replace the defaults, so { iat: 1, exp: 2 } makes a token that ended in 1970.
 */
function idToken(claims: object, { privateKey } = google): string {
  const now = Math.floor(Date.now() / 1000);
  const person = { iss: "https://accounts.google.com", aud: CLIENT, sub: "g-1", iat: now, exp: now + 600, email_verified: true, name: "Arjun" };
  const text = [
    { alg: "RS256", kid: "key" },
    { ...person, ...claims },
  ]
    .map((part) => Buffer.from(JSON.stringify(part)).toString("base64url"))
    .join(".");
  return `${text}.${sign("RSA-SHA256", Buffer.from(text), privateKey).toString("base64url")}`;
}

async function signIn(token: string) {
  const response = await fetch(`${server.origin}/api/v1/auth/sign-in/social`, {
    method: "POST",
    headers: { "content-type": "application/json", "expo-origin": "tovrek://" },
    body: JSON.stringify({ provider: "google", idToken: { token } }),
  });
  return { status: response.status, body: await response.json(), cookies: response.headers.getSetCookie() };
}

const email = "admin@tovrek.test";

test.each([
  { rule: "an approved account gets in", token: () => idToken({ email }), status: 200 },
  { rule: "a token for another application is refused", token: () => idToken({ email, aud: "other" }), status: 401 },
  { rule: "a token that Google did not sign is refused", token: () => idToken({ email }, stranger), status: 401 },
  { rule: "an old token is refused", token: () => idToken({ email, iat: 1, exp: 2 }), status: 401 },
  {
    rule: "an account that was not approved is refused",
    // This token is properly signed, so the extra code shows that the refusal comes from the
    // account and not from the proof.
    token: () => idToken({ email: "stranger@example.com", sub: "g-2" }),
    status: 401,
    code: "OAUTH_LINK_ERROR",
  },
])("$rule", async ({ token, status, code }) => {
  const answer = await signIn(token());
  expect(answer.status).toBe(status);
  if (code) expect(answer.body.code).toBe(code);
  expect(answer.cookies.some((cookie) => cookie.startsWith("tovrek_session"))).toBe(status === 200);
});

test("the proof is not kept", async () => {
  const token = idToken({ email });
  await signIn(token);
  const kept = JSON.stringify(server.service.store.everything("linkedSignIns"));
  expect(kept).toContain("google");
  // The first part is the header, the same in every token made here, so a token kept by an earlier
  // test would be found as well.
  expect(kept).not.toContain(token.split(".")[0]);
});
