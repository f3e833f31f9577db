/*
 * Checks the rules of the member inputs that span several fields or change the value sent, by
 * parsing small samples and comparing the complete list of issues.
 */
import * as v from "valibot";
import { createMemberInput, listMembersInput, setMemberReferralInput, updateMemberInput } from "./members";

const memberId = "0f0e0d0c-0b0a-4908-8706-050403020100";
/**
 * The check on the whole object has no path, so getDotPath gives null and the template prints it
 * as text.
 */
const NOTHING = "null: Provide at least one profile field to change.";
const TWO_REFERRERS = "referrerName: Choose one referrer: an existing member or a typed name, not both.";

// The member number is sent as 2 + 32 + 1 = 35 characters and passes the limit of 32 because the
// blanks go before the length is measured.
test.each([
  { rule: "a change names a field", schema: updateMemberInput, sent: { memberId }, issues: [NOTHING] },
  { rule: "clearing the phone is a change", schema: updateMemberInput, sent: { memberId, phone: null }, issues: [] },
  {
    rule: "a referrer is a member or a name",
    schema: setMemberReferralInput,
    sent: { memberId, referrerMemberId: memberId, referrerName: "Asha" },
    issues: [TWO_REFERRERS],
  },
  {
    rule: "a member as referrer clears the name",
    schema: setMemberReferralInput,
    sent: { memberId, referrerMemberId: memberId, referrerName: null },
    issues: [],
  },
  {
    rule: "blanks around a member number do not count",
    schema: createMemberInput,
    sent: { displayName: "Asha", memberNumber: `  ${"7".repeat(32)} ` },
    issues: [],
  },
])("$rule", ({ schema, sent, issues }) => {
  const result = v.safeParse(schema, sent);
  expect((result.issues ?? []).map((issue) => `${v.getDotPath(issue)}: ${issue.message}`)).toEqual(issues);
});

// Null is refused and does not fall back to 25, since the default replaces just undefined.
test("a page size may arrive as text, is 25 when left out, and has bounds", () => {
  expect(v.parse(listMembersInput, { limit: "40" }).limit).toBe(40);
  expect(v.parse(listMembersInput, {}).limit).toBe(25);
  for (const refused of [{ limit: 0 }, { limit: 101 }, { limit: null }, { cursor: "c".repeat(257) }]) expect(v.is(listMembersInput, refused)).toBe(false);
});
