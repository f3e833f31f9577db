/*
 * Feeds ready-made answers through `serverAnswers` and checks which of them reach the caller and
 * which turn into a `NoAnswerError`. The address decides how a success must read: a procedure
 * needs a record or a list in `json`, and elsewhere the end of the path picks the rule. A refusal
 * needs a code and a message, except for a limit on requests outside the procedures.
 */
import { NoAnswerError } from "@/platform/network/no-answer";
import { serverAnswers } from "./server-answers";

const API = "https://gym.test/api/v1/";
const PROCEDURE = `${API}rpc/staffSync/pull`;
const SIGN_IN = `${API}auth/sign-out`;
/**
 * Its content type is not JSON, so the text is never parsed.
 */
const page = (status: number) => new Response("<p>Sign in to use this network.</p>", { status, headers: { "content-type": "text/html" } });
/**
 * Wrapped in `json` it is a procedure's refusal, as its status equals the response's; bare, it is
 * none.
 */
const record = { code: "FORBIDDEN", status: 403, message: "no access to this gym" };

// For the terms `{}` passes because their rule looks at the content type alone. `{ json: null }`
// fails: null is replaced by an empty text, which is no object.
test.each([
  { what: "a list that a procedure gives", to: PROCEDURE, answer: Response.json({ json: [] }), passes: true },
  { what: "a procedure's refusal", to: PROCEDURE, answer: Response.json({ json: record }, { status: 403 }), passes: true },
  { what: "that nobody is signed in", to: `${API}auth/get-session`, answer: Response.json(null), passes: true },
  {
    what: "a refusal of the sign-in service",
    to: SIGN_IN,
    answer: Response.json({ code: "INVALID_OTP", message: "Invalid OTP" }, { status: 400 }),
    passes: true,
  },
  {
    what: "its limit on requests",
    to: SIGN_IN,
    answer: Response.json({ message: "Too many" }, { status: 429, headers: { "x-retry-after": "9" } }),
    passes: true,
  },
  // Hotels and mobile networks say so to everything.
  ...["rpc/attendanceVisits/record", "businesses/1/invitations", "businesses/1/owner-requests", "businesses/1/owner-requests/unblock"]
    .concat(["get-session", "sign-out", "email-otp/send-verification-otp", "sign-in/email-otp", "sign-in/social"].map((path) => `auth/${path}`))
    .map((path) => ({ what: `an empty record for ${path}`, to: API + path, answer: Response.json({}), passes: false })),
  { what: "an empty record for the terms, whose status says it", to: `${API}legal-acceptance`, answer: Response.json({}), passes: true },
  { what: "an empty list", to: `${API}businesses/1/owner-requests`, answer: Response.json([]), passes: true },
  ...["legal-acceptance", "businesses/1/owner-requests", "businesses/1/owner-requests/unblock"].flatMap((path) => [
    { what: `an empty answer for ${path}`, to: API + path, answer: new Response(null, { status: 204 }), passes: true },
    { what: `a portal's page for ${path}`, to: API + path, answer: page(200), passes: false },
  ]),
  { what: "a procedure's answer without a record", to: PROCEDURE, answer: Response.json({ json: null }), passes: false },
  { what: "a firewall's JSON", to: PROCEDURE, answer: Response.json({ message: "Forbidden" }, { status: 403 }), passes: false },
  { what: "a firewall's JSON with a code, for a procedure", to: PROCEDURE, answer: Response.json(record, { status: 403 }), passes: false },
  { what: "a portal's page", to: SIGN_IN, answer: page(200), passes: false },
  { what: "a gateway's page", to: PROCEDURE, answer: page(502), passes: false },
  { what: "an empty answer", to: SIGN_IN, answer: new Response(null, { status: 401 }), passes: false },
])("$what: is it the server's? $passes", async ({ to, answer, passes }) => {
  // A rejection is caught as a value, so both outcomes can be examined below.
  const given = await serverAnswers(async () => answer)(to).catch((failure) => failure);
  if (!passes) return expect(given).toBeInstanceOf(NoAnswerError);
  expect(given.status).toBe(answer.status);
  // The response was rebuilt from its text, so its body must still be readable; a 204 has none.
  if (answer.body) expect(await given.json()).toBeDefined();
});
