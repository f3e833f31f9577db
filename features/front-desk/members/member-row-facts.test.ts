/*
 * Pins the caption, date and tone that memberRowFacts chooses, then the detail and spoken texts
 * built from the same member. Each case in the table lays its own fields over one active member,
 * and the shared period is current unless the case changes it.
 */
import { memberRowFacts } from "./member-row-facts";

const member = { displayName: "Asha Rao", memberNumber: "0042", status: "active" } as const;
/**
 * First and last day fall in different months, so a mix-up of the two shows in the expected text.
 */
const period = { state: "current", expiringSoon: false, planKind: "half_yearly", startDate: "2031-02-01", lastValidDate: "2031-07-31" } as const;

test.each([
  { rule: "a current period shows its last day", of: { membership: period }, shows: ["31 Jul", "Ends", "text"] },
  { rule: "one that ends soon warns", of: { membership: { ...period, expiringSoon: true } }, shows: ["31 Jul", "Expires soon", "warning"] },
  { rule: "one to come shows its first day", of: { membership: { ...period, state: "scheduled" as const } }, shows: ["1 Feb", "Starts", "text"] },
  {
    rule: "an archived member's ended period stays red",
    of: { status: "archived" as const, membership: { ...period, state: "ended" as const } },
    shows: ["31 Jul", "Archived", "danger"],
  },
  { rule: "a member who waits to be sent has no period", of: {}, shows: ["—", "No period", "text"] },
])("$rule", ({ of, shows }) => {
  // The case's fields come last, so the archived one replaces the active status; an empty object
  // leaves membership undefined.
  const { date, caption, dateTone } = memberRowFacts({ ...member, ...of });
  expect([date, caption, dateTone]).toEqual(shows);
});

test("the whole row is read out, without a number that is not given yet", () => {
  expect(memberRowFacts({ ...member, membership: period })).toMatchObject({ detail: "0042 · Half-yearly", spoken: "Asha Rao, 0042, Ends, 31 Jul" });
  expect(memberRowFacts({ ...member, memberNumber: "" })).toMatchObject({ detail: "", spoken: "Asha Rao, No period, —" });
});
