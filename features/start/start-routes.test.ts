/*
 * Pins the routing rules of the start as tables: the first screen, the destination after the gate
 * has asked the server, and the detour over the terms. The functions under test are pure, so each
 * row is a set of facts with its expected result, and nothing is mocked. The answers helper builds
 * the pair of server replies that the gate table needs.
 */
import type { ApiFailureKind } from "@/api/api-outcome";
import type { StaffSessionState } from "@/auth/staff-offline-session";
import { applyTermsGate, decideRootRoute, destinationFor, type GateAnswers, shouldGateContinueOffline } from "./start-routes";

/**
 * Spread into the signed-in states for the fields that the routing does not look at.
 */
const person = { email: null, name: null };

// The third column is whether the first launch was seen, null while unread. It decides only for a
// session that is neither signed in nor resolving, so the first row reaches the gate in spite of
// its null.
test.each<[string, StaffSessionState, boolean | null, string | null]>([
  ["signed in", { status: "signed-in", ...person }, null, "/gate"],
  ["signed in offline, whatever was seen", { status: "signed-in-offline", accountId: "a", ...person }, false, "/staff/live"],
  ["the session is being read", { status: "resolving" }, true, null],
  ["it is not known yet whether the pages were seen", { status: "signed-out" }, null, null],
  ["signed out on a known phone", { status: "signed-out" }, true, "/staff/login"],
  ["a build without a server on a new phone", { status: "disabled", reason: "missing-api-url" }, false, "/welcome"],
])("the start when %s", (_case, session, seen, route) => expect(decideRootRoute(session, seen)).toBe(route));

/**
 * The start lies far ahead on purpose: destinationFor counts the memberships and does not compare
 * dates.
 */
const membership = { business_id: "gym", business_name: "Gym", role: "owner", starts_at: "2999-01-01T00:00:00Z" };

/** A number of memberships, or the kind of failure. */
function answers(me: number | ApiFailureKind, onboarding: boolean | ApiFailureKind): GateAnswers {
  const account = { id: "account", email: "a@example.com", displayName: null };
  const providers = { google: true, apple: false };
  return {
    me: typeof me === "number" ? { ok: true, data: { account, memberships: Array(me).fill(membership) } } : { ok: false, kind: me },
    onboarding: typeof onboarding === "boolean" ? { ok: true, data: { providers, onboardingCompleted: onboarding } } : { ok: false, kind: onboarding },
  };
}

// The last two rows both lead to "retry" and differ in one answer. "forbidden" is a reply from the
// server and bars the saved copy; "unavailable" together with "server" leaves it open.
test.each<[string, GateAnswers, string, boolean]>([
  ["a membership that starts later still counts", answers(1, true), "/staff/live", false],
  ["a finished account without a gym waits", answers(0, true), "/waiting", false],
  ["a new account sets up its gym", answers(0, false), "/setup", false],
  ["one ended session wins over an answer", answers(1, "unauthorized"), "sign-in", false],
  ["a refusal keeps the saved copy closed", answers("forbidden", "server"), "retry", false],
  ["a server that is away or failing does not", answers("unavailable", "server"), "retry", true],
])("%s", (_rule, known, destination, mayGoOnOffline) => {
  expect(destinationFor(known)).toBe(destination);
  expect(shouldGateContinueOffline(known, true)).toBe(mayGoOnOffline);
  // Without a bound last scope there is no saved copy to go on with, so even the last row turns
  // false.
  expect(shouldGateContinueOffline(known, false)).toBe(false);
});

// An ended session beats offline, and offline beats both "retry" and the missing acceptance.
// Online, only the live area asks for the terms: "/waiting" passes without them.
test.each([
  ["sign-in", false, true, "sign-in"],
  ["retry", false, true, "/staff/live"],
  ["/waiting", false, false, "/waiting"],
  ["/staff/live", false, false, "/terms"],
  ["/staff/live", true, false, "/staff/live"],
] as const)("%s, terms accepted %s, offline %s, leads to %s", (destination, termsAccepted, signedInOffline, route) =>
  expect(applyTermsGate({ destination, termsAccepted, signedInOffline })).toBe(route),
);
