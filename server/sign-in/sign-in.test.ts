/*
 * Exercises the sign-in addresses over HTTP on the sample gym's server, from asking for a code to
 * signing out. Helpers return the cookie of one answer so that a test can send it with the next
 * request or give it to connect. Codes are read from the running service, as no e-mail is sent.
 * The tests share that server, so a changed clock or an ended session outlasts the test that
 * caused it.
 */
import { owner, server } from "@/server/testing/sample-gym";
import { connect } from "@/server/testing/test-server";

/**
 * Given headers replace the default ones, so a caller that passes a cookie must also name an
 * origin.
 */
async function post(path: string, body: object, headers: Record<string, string> = { "expo-origin": "tovrek://" }) {
  const response = await fetch(`${server.origin}/api/v1/auth${path}`, {
    method: "POST",
    headers: { "content-type": "application/json", ...headers },
    body: JSON.stringify(body),
  });
  const [cookie = ""] = response.headers.getSetCookie();
  // setCookie keeps the attributes for checking, while cookie is only the name and value, ready to
  // be sent back.
  return { status: response.status, body: await response.json(), setCookie: cookie, cookie: cookie.split(";")[0] ?? "" };
}

const askForCode = (email: string) => post("/email-otp/send-verification-otp", { email, type: "sign-in" });
const signIn = (email: string, otp: string | null) => post("/sign-in/email-otp", { email, otp });

test("a code opens a session that the procedures accept, once, until the sign-out", async () => {
  const email = "reception@tovrek.test";
  expect(await askForCode(email)).toMatchObject({ status: 200 });
  const code = server.service.codes.lastFor(email);
  expect(code).toMatch(/^\d{6}$/);

  const { cookie, setCookie, body } = await signIn(email, code);
  expect(setCookie).toMatch(/^tovrek_session\S+; .*HttpOnly; SameSite=Lax/);
  expect(body.user).toMatchObject({ email, name: "Divya Menon" });
  expect(await connect(server.origin, { cookie }).me()).toMatchObject({ account: { id: body.user.id } });
  // The first sign-in used the code up, so the same digits are now simply wrong.
  expect(await signIn(email, code)).toMatchObject({ status: 400, body: { code: "INVALID_OTP" } });

  const session = await fetch(`${server.origin}/api/v1/auth/get-session`, { headers: { cookie, "expo-origin": "tovrek://" } });
  expect(await session.json()).toMatchObject({ user: { email }, session: { expiresAt: expect.any(String) } });
  expect(await post("/sign-out", {}, { cookie, "expo-origin": "tovrek://" })).toMatchObject({ status: 200 });
  // The same cookie was accepted above; what has changed is that its session has ended.
  await expect(connect(server.origin, { cookie }).me()).rejects.toMatchObject({ code: "UNAUTHORIZED", status: 401 });
});

test("wrong, expired and too many codes are refused, and an unknown address looks like any other", async () => {
  const email = "admin@tovrek.test";
  await askForCode(email);
  const code = server.service.codes.lastFor(email);
  // Picks a wrong code for certain: should the real one be 123456, 654321 is sent.
  expect(await signIn(email, code === "123456" ? "654321" : "123456")).toMatchObject({ status: 400, body: { code: "INVALID_OTP" } });

  // Six minutes is past the five that a code lasts. Only one of the three allowed attempts is
  // spent, so the refusal is about age.
  server.service.clock.set(new Date(Date.now() + 6 * 60_000).toISOString());
  expect(await signIn(email, code)).toMatchObject({ status: 400, body: { code: "OTP_EXPIRED" } });
  // Back to real time, or the requests below would be counted by the shifted clock.
  server.service.clock.set(null);

  const unknown = "nobody@tovrek.test";
  // Five requests succeed as for a known address, and the sixth meets the limit.
  for (let asked = 0; asked < 5; asked++) expect(await askForCode(unknown)).toMatchObject({ status: 200, body: { success: true } });
  expect(await askForCode(unknown)).toMatchObject({ status: 429, body: { code: "TOO_MANY_ATTEMPTS" } });
  expect(server.service.codes.lastFor(unknown)).toBeNull();
});

test("another page cannot use the session", async () => {
  const { cookie } = owner;
  // The refused attempt has to come first, as the second one ends the session.
  expect(await post("/sign-out", {}, { cookie, origin: "http://elsewhere.test" })).toMatchObject({ status: 403 });
  expect(await post("/sign-out", {}, { cookie, origin: server.origin })).toMatchObject({ status: 200 });
});

test.each([
  { path: "/update-user", body: { name: "Somebody Else" } },
  { path: "/forget-password/email-otp", body: { email: "admin@tovrek.test" } },
  { path: "/email-otp/request-password-reset", body: { email: "admin@tovrek.test" } },
])("what the application never uses of the sign-in library does not exist: $path", async ({ path, body }) => {
  // Opens a session of its own, because the test above signed the owner out.
  const headers = { cookie: server.signIn("admin@tovrek.test").cookie, "expo-origin": "tovrek://" };
  const answer = await post(path, body, headers);
  // Compares status, body and cookies with those of an address that surely does not exist.
  expect(answer).toEqual(await post("/no-such-address", {}, headers));
  expect(answer.status).toBe(404);
});
