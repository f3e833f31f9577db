/*
 * Checks which visit actions are offered, as a table of situations. Each row combines a record,
 * either live or the phone's copy, with the connection, and states the expected check-outs at two
 * branches and whether a missed visit may be recorded.
 */
import type { MemberRecord } from "@/features/members/record/member-record";
import { decideMissedVisitContext, isCheckOutOffered } from "./visit-offers";

/**
 * Rights reach "north" only and nothing is business-wide, so "south" shows the refusal.
 */
const context = {
  assignmentId: "a",
  canCheckOut: true,
  checkOutBusinessWide: false,
  checkOutBranchIds: ["north"],
  canRecordRetrospective: true,
  retrospectiveBusinessWide: false,
  retrospectiveBranchIds: ["north"],
};
/**
 * Starts as a phone's copy of an active member; `facts` is spread last, so each case overrides
 * just what it is about.
 */
const record = (facts: object) =>
  ({ isLive: false, context: null, assignmentId: "a", timezone: "UTC", member: { status: "active" }, ...facts }) as MemberRecord;
const live = record({ isLive: true, context });

test.each([
  { rule: "the server's record goes by the rights at each branch", facts: { record: live, online: true }, checkOut: [true, false], missed: true },
  { rule: "online, the phone's copy offers nothing", facts: { record: record({}), online: true }, checkOut: [false, false], missed: false },
  { rule: "offline, rights are looked up when it is saved", facts: { record: record({}), online: false }, checkOut: [true, true], missed: true },
  {
    rule: "a copy that names no assignment cannot fence a missed visit",
    facts: { record: record({ assignmentId: null }), online: false },
    checkOut: [true, true],
    missed: false,
  },
  {
    rule: "an archived member has no visits offline",
    facts: { record: record({ member: { status: "archived" } }), online: false },
    checkOut: [false, false],
    missed: false,
  },
])("$rule", ({ facts, checkOut, missed }) => {
  // The pairs read north first, then south: `[true, false]` means offered at north only.
  expect(["north", "south"].map((branch) => isCheckOutOffered(facts, branch))).toEqual(checkOut);
  // Only whether there is a context is compared, not what it contains.
  expect(decideMissedVisitContext(facts) !== null).toBe(missed);
});
