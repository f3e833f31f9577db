/*
 * Checks which menu groups and entries a role finds, and in which order.
 */
import { visibleMenuGroups } from "./more-menu";

// A group is written as its title and the ids of its entries, so a changed order fails as well.
// The trainer has no entry under "Members", and the group's title is gone too.
test.each([
  { role: "owner", canSend: true, groups: ["Gym: team settings display", "Members: plans announcements notifications", "Support: needs-attention"] },
  { role: "reception", canSend: false, groups: ["Gym: team settings display", "Members: plans", "Support: needs-attention"] },
  { role: "trainer", canSend: false, groups: ["Gym: team settings display", "Support: needs-attention"] },
])("the role $role, allowed to send announcements: $canSend, finds $groups", ({ role, canSend, groups }) =>
  expect(visibleMenuGroups(role, canSend).map(({ title, entries }) => `${title}: ${entries.map(({ id }) => id).join(" ")}`)).toEqual(groups),
);
