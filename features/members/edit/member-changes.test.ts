/*
 * Checks what an edit sends, by laying small changes over an untouched form.
 */
import { type MemberDraft, memberChanges } from "./member-changes";

const member = { id: "m", displayName: "Asha Rao", phone: "+91 98", email: null, homeBranchId: "north" };
/**
 * The member as the form holds it: the null email has become an empty string, and the spaces
 * around the name are there to be trimmed.
 */
const typed = { displayName: " Asha Rao ", phone: "+91 98", email: "", homeBranchId: "north" };

test.each([
  { rule: "spaces around a name change nothing", draft: {}, sent: { contact: null, homeBranchId: null } },
  { rule: "a cleared number goes out as null, alone", draft: { phone: " " }, sent: { contact: { phone: null }, homeBranchId: null } },
  { rule: "another branch goes out by itself", draft: { homeBranchId: "south" }, sent: { contact: null, homeBranchId: "south" } },
])("$rule", ({ draft, sent }) => expect(memberChanges(member, { ...typed, ...draft } as MemberDraft, true)).toEqual(sent));

// The draft does name another branch; the last argument alone holds it back.
test("whoever may not move members never sends a branch", () =>
  expect(memberChanges(member, { ...typed, homeBranchId: "south" }, false).homeBranchId).toBeNull());
