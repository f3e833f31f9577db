/*
 * Checks that a noted name is given for its own member alone, and is gone once the staff session
 * ends.
 */
import { endStaffSession } from "@/api/session-epoch";
import { notedMemberName, noteMemberName } from "./noted-member-name";

test("the name of the member who is meant is there for the same session only", () => {
  noteMemberName("member", "Asha Rao");
  expect([notedMemberName("member"), notedMemberName("another")]).toEqual(["Asha Rao", null]);
  endStaffSession();
  expect(notedMemberName("member")).toBeNull();
});
