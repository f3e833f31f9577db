/*
 * Checks how a role's text leads to a tier, and the tier to the capabilities that the role may
 * hold.
 */
import { STAFF_CAPABILITIES, staffCapabilityTierForRole, staffRoleMayHoldCapability } from "./staff-tiers";

// A capital letter or a leading blank is enough to lose the tier, since role texts are neither
// trimmed nor lower-cased.
test.each([
  ["owner", "admin"],
  ["admin", "admin"],
  ["reception", "attendance_staff"],
  ["Reception", "normal_staff"],
  [" reception", "normal_staff"],
  ["", "normal_staff"],
  ["trainer", "normal_staff"],
])("the role '%s' is of the tier %s", (role, tier) => expect(staffCapabilityTierForRole(role)).toBe(tier));

test.each([
  { role: "owner", may: [...STAFF_CAPABILITIES] },
  { role: "admin", may: [...STAFF_CAPABILITIES] },
  { role: "reception", may: STAFF_CAPABILITIES.filter((capability) => capability !== "branch.checkin_settings.manage") },
  { role: "trainer", may: [] },
])("$role may hold what its tier allows and no finance key", ({ role, may }) => {
  // The finance key is added as a probe that even an owner must fail. The filter keeps the order,
  // so `may` must follow the list's order too.
  expect([...STAFF_CAPABILITIES, "finance.payment.confirm"].filter((capability) => staffRoleMayHoldCapability(role, capability))).toEqual(may);
});
