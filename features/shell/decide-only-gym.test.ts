/*
 * Checks that a gym is opened unasked only when it is the account's sole membership and has a
 * readable start that has come.
 */
import { decideOnlyGym } from "./decide-only-gym";

/**
 * Equal to the start below, so the first row tests the very moment of starting.
 */
const now = Date.parse("2031-03-01T09:00:00Z");
const started = { business_id: "north", starts_at: "2031-03-01T09:00:00Z" };

test.each([
  { rule: "the only gym is opened from its first moment on", memberships: [started], gym: "north" },
  { rule: "not before", memberships: [{ ...started, starts_at: "2031-03-01T09:00:01Z" }], gym: null },
  { rule: "nor without a start that can be read", memberships: [{ ...started, starts_at: "soon" }], gym: null },
  { rule: "of two gyms staff choose one", memberships: [started, { ...started, business_id: "south" }], gym: null },
  { rule: "without a gym there is nothing to open", memberships: [], gym: null },
])("$rule", ({ memberships, gym }) => expect(decideOnlyGym(memberships, now)).toBe(gym));
