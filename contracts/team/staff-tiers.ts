/** What the owner can grant to the front desk. */
export const STAFF_TIER_ATTENDANCE_CAPABILITIES = [
  "attendance.check_in",
  "attendance.check_out",
  "attendance.correct",
  "attendance.retrospective",
  "access.trial.grant",
  "access.trial.extend",
  "access.provisional.grant",
] as const;

/** What the owner can grant at all, in the order in which the permission screens list it. */
export const STAFF_CAPABILITIES = [...STAFF_TIER_ATTENDANCE_CAPABILITIES, "branch.checkin_settings.manage"] as const;

export type StaffCapability = (typeof STAFF_CAPABILITIES)[number];

export const STAFF_CAPABILITY_TIERS = ["normal_staff", "attendance_staff", "admin"] as const;

type StaffCapabilityTier = (typeof STAFF_CAPABILITY_TIERS)[number];

export const STAFF_TIER_ADMIN_ROLES = ["owner", "admin"] as const;

export const STAFF_TIER_ATTENDANCE_ROLES = ["reception"] as const;

export const STAFF_TIER_CAPABILITIES: Readonly<Record<StaffCapabilityTier, readonly StaffCapability[]>> = {
  normal_staff: [],
  attendance_staff: STAFF_TIER_ATTENDANCE_CAPABILITIES,
  admin: STAFF_CAPABILITIES,
};

/** Role texts are compared exactly: "Reception" is a role without powers. */
export function staffCapabilityTierForRole(role: string): StaffCapabilityTier {
  if (isAmong(STAFF_TIER_ADMIN_ROLES, role)) return "admin";
  return isAmong(STAFF_TIER_ATTENDANCE_ROLES, role) ? "attendance_staff" : "normal_staff";
}

export function staffRoleMayHoldCapability(role: string, capability: string): boolean {
  return isAmong(STAFF_TIER_CAPABILITIES[staffCapabilityTierForRole(role)], capability);
}

function isAmong(list: readonly string[], value: string): boolean {
  return list.includes(value);
}
