/*
 * Checks the initials and the role wording of the account card against tables of input and
 * expected text.
 */
import { accountInitials, staffRoleLabel } from "./account-labels";

// "42" has no word that begins with a letter, so the address supplies the initials; of
// "john.doe+gym" the first two pieces count.
test.each([
  { name: "ravi k menon", email: null, initials: "RM" },
  { name: "Menon", email: "x.y@gym.test", initials: "M" },
  { name: "42 Fitness Hub", email: null, initials: "FH" },
  { name: "42", email: "desk@gym.test", initials: "D" },
  { name: null, email: "john.doe+gym@gym.test", initials: "JD" },
  { name: " ", email: undefined, initials: "?" },
])("the account $name with $email has the initials $initials", ({ name, email, initials }) => expect(accountInitials(name, email)).toBe(initials));

// The "n" of "2nd" stays small because a digit stands before it, while the "l" after the hyphen is
// raised.
test.each([
  ["owner", "Owner"],
  ["front_desk", "Front Desk"],
  ["ADMIN", "ADMIN"],
  ["yoga-lead 2nd", "Yoga-Lead 2nd"],
  ["  ", "Staff"],
  [null, "Staff"],
])("the role %j reads %s", (role, label) => expect(staffRoleLabel(role)).toBe(label));
