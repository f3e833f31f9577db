/*
 * Checks the rules of accessGrantInput that tie several fields together: the bounds of a duration,
 * the expiry against the start, and when a predecessor must or must not be named. Each case lays
 * its change over the same initial trial and lists the messages expected, where an empty list
 * means that the input passes.
 */
import * as v from "valibot";
import { accessGrantInput } from "./access-grants";

const ID = "0f0e0d0c-0b0a-4908-8706-050403020100";
const initialTrial = {
  memberId: ID,
  kind: "trial",
  commandKind: "initial",
  branchId: null,
  startsAt: null,
  previousGrantId: null,
  reason: "first visit",
  requestKey: "key",
  expectedAssignmentId: ID,
};
/**
 * The bound is on durationDays alone: the last case passes with an expiry one second after the
 * start.
 */
const DURATION = "durationDays: access duration must be 3-7 calendar days";
/**
 * The same moment as 04:30:00 UTC, so an expiry of 04:30:00Z leaves no time at all and 04:30:01Z
 * leaves one second.
 */
const startsAt = "2026-05-01T10:00:00+05:30";

test.each([
  { rule: "an initial trial of 2 days is too short", change: { durationDays: 2 }, issues: [DURATION] },
  { rule: "an initial trial of 7 days passes", change: { durationDays: 7 }, issues: [] },
  { rule: "a trial is extended for any time", change: { commandKind: "extend", previousGrantId: ID, durationDays: 30 }, issues: [] },
  {
    rule: "a repeated provisional grant is bound like the first",
    change: { kind: "provisional", commandKind: "repeat", previousGrantId: ID, durationDays: 10 },
    issues: [DURATION],
  },
  {
    rule: "several messages come together",
    change: { durationDays: 8, expiresAt: "2026-05-09T00:00:00Z", previousGrantId: ID },
    issues: [DURATION, "durationDays: choose days or an exact expiry", "previousGrantId: an initial grant has no predecessor"],
  },
  { rule: "an extension names its predecessor", change: { commandKind: "extend" }, issues: ["previousGrantId: an extension or repeat names its predecessor"] },
  {
    rule: "one moment written with two offsets is no duration",
    change: { startsAt, expiresAt: "2026-05-01T04:30:00Z" },
    issues: ["expiresAt: expiry must be later than the start"],
  },
  { rule: "one second is a duration", change: { startsAt, expiresAt: "2026-05-01T04:30:01Z" }, issues: [] },
])("$rule", ({ change, issues }) => {
  // Order counts in the comparison, so several messages must come in the order listed.
  const result = v.safeParse(accessGrantInput, { ...initialTrial, ...change });
  expect((result.issues ?? []).map((issue) => `${v.getDotPath(issue)}: ${issue.message}`)).toEqual(issues);
});
