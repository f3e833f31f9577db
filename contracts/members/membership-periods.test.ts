/*
 * Checks which combinations of plan, duration, first day and reason a new period accepts, and at
 * which field each refusal is reported.
 */
import * as v from "valibot";
import { createMembershipPeriodInput } from "./membership-periods";

const ID = "0f0e0d0c-0b0a-4908-8706-050403020100";

// 2024 is a leap year, so its 29 February is a real date and that case fails for the missing
// reason alone. The same day in 2025 does not exist, and there the reason is given so that the
// date is the single issue.
test.each([
  { rule: "a duration is enough", sent: { planKind: "monthly" }, issues: [] },
  { rule: "a plan or a duration is chosen", sent: {}, issues: ["planRevisionId: Choose a plan or a duration."] },
  { rule: "not both are chosen", sent: { planKind: "monthly", planRevisionId: ID }, issues: ["planRevisionId: Choose a plan or a duration."] },
  {
    rule: "a chosen first day has a reason",
    sent: { planKind: "monthly", startDate: "2024-02-29" },
    issues: ["reason: A reason is required when a start date is supplied."],
  },
  {
    rule: "a reason speaks of a chosen first day",
    sent: { planKind: "monthly", reason: "Paid at the door" },
    issues: ["reason: A reason is only allowed when a start date is supplied."],
  },
  {
    rule: "the first day exists",
    sent: { planKind: "monthly", startDate: "2025-02-29", reason: "Paid at the door" },
    issues: ["startDate: Enter a real calendar date."],
  },
])("$rule", ({ sent, issues }) => {
  const result = v.safeParse(createMembershipPeriodInput, { memberId: ID, ...sent });
  expect((result.issues ?? []).map((issue) => `${v.getDotPath(issue)}: ${issue.message}`)).toEqual(issues);
});
