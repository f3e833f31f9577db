/*
 * Pins the rules behind the credentials form, the events list and the status text. Each draft is
 * spread over the empty form, so a case names just the fields it is about. Error texts are written
 * out here rather than imported, so a changed wording fails too.
 */
import { credentialFingerprint, emptyRazorpayForm, razorpayEventRows, razorpaySaveInput, razorpayStatusView, validateRazorpayForm } from "./razorpay-rules";

const SECRET = "s".repeat(8);
const KEY_ID = "Enter the Razorpay key id, like rzp_test_… or rzp_live_….";
const KEY_SECRET = "Enter the key secret (8–255 visible characters).";
const WEBHOOK_SECRET = "Enter the webhook secret (8–255 visible characters).";
/**
 * Valid for a first save, and at the limits on purpose: blanks around the key id, a key secret of
 * 8 characters and a webhook secret of 255.
 */
const complete = { mode: "test" as const, keyId: " rzp_test_abc123 ", keySecret: SECRET, webhookSecret: "w".repeat(255) };

// The lists are compared in order: key id, key secret, webhook secret. In the last case the key
// secret is 9 characters long with its leading blank, so it is the blank that gets it refused, not
// the length.
test.each([
  { rule: "the first save needs everything", draft: {}, configured: false, errors: [KEY_ID, KEY_SECRET, WEBHOOK_SECRET] },
  { rule: "later one credential is enough", draft: { webhookSecret: SECRET }, configured: true, errors: [] },
  { rule: "but not none", draft: {}, configured: true, errors: ["Enter at least one credential to replace."] },
  { rule: "blanks around the key id do not count", draft: complete, configured: false, errors: [] },
  { rule: "the key id fits the mode", draft: { ...complete, mode: "live" as const }, configured: false, errors: ["This key id is not a live-mode key."] },
  {
    rule: "secrets count as typed",
    draft: { ...complete, keySecret: ` ${SECRET}`, webhookSecret: "w".repeat(256) },
    configured: true,
    errors: [KEY_SECRET, WEBHOOK_SECRET],
  },
])("$rule", ({ draft, configured, errors }) => expect(validateRazorpayForm({ ...emptyRazorpayForm, ...draft }, configured)).toEqual(errors));

test("only what is to change is sent, and the mode goes with the key id", () => {
  // Compared as text because `toEqual` would overlook a key that is present but undefined, and
  // would not notice a changed key order.
  const input = (draft: object) => JSON.stringify(razorpaySaveInput({ ...emptyRazorpayForm, ...draft }, true));
  expect(input({ webhookSecret: SECRET })).toBe(`{"webhookSecret":"${SECRET}"}`);
  expect(input({ keyId: " rzp_test_abc123" })).toBe('{"mode":"test","keyId":"rzp_test_abc123"}');
  // A first save sends the mode, hence the prefix "test". The next line has stored credentials and
  // no key id, so no mode is sent and the prefix is "unchanged".
  expect(credentialFingerprint(complete, false)).toMatch(/^test:[1-9a-f][0-9a-f]{0,7}$/);
  expect(credentialFingerprint({ ...emptyRazorpayForm, keySecret: SECRET }, true)).toMatch(/^unchanged:[1-9a-f][0-9a-f]{0,7}$/);
  // Its hash begins with a nought, which is left out.
  expect(credentialFingerprint({ ...emptyRazorpayForm, keySecret: "secret-11" }, true)).toBe("unchanged:a24b31d");
});

test("events come newest first in the payment service's zone, and unreadable times last", () => {
  const event = (id: string, receivedAt: string) => ({ id, eventType: "payment.captured", receivedAt });
  // 20:00 UTC on 5 March is 1:30 am on the 6th at +5:30, so "b" shows the next day. "x" and "y"
  // cannot be read: they keep their given order and their raw text.
  const rows = razorpayEventRows([event("x", "soon"), event("a", "2026-03-05T08:37:00Z"), event("y", "later"), event("b", "2026-03-05T20:00:00.000Z")]);
  expect(rows.map(({ key, receivedLabel }) => [key, receivedLabel])).toEqual([
    ["b", "6 Mar 2026, 1:30 am"],
    ["a", "5 Mar 2026, 2:07 pm"],
    ["x", "soon"],
    ["y", "later"],
  ]);
});

test.each([
  { razorpayAvailable: false, collectionMode: "razorpay", says: "Razorpay is not enabled on this server yet. Credentials cannot be saved until it is." },
  { razorpayAvailable: true, collectionMode: "cash", says: "Razorpay is enabled on this server, but this gym collects through Cash." },
  { razorpayAvailable: true, collectionMode: "razorpay", says: "Razorpay is enabled on this server. Add credentials to start." },
])("with $collectionMode, available $razorpayAvailable", ({ says, ...input }) => {
  // The first case collects through Razorpay and still gets the server's text, as the server
  // switch is looked at before the collection mode.
  expect(razorpayStatusView({ ...input, config: { configured: false, mode: null, keyIdLast4: null } }).announcement).toBe(says);
});
