/*
 * Holds the labels, areas and role rules of the powers. Roles are judged by their tier from the
 * contracts, and areas by the beginning of a capability's key, so a key that is missing from the
 * label table still gets a name and an area. The permission model builds its summaries and
 * histories on these lookups.
 */
import { type FinancePermissionArea, financeAreaCapabilities } from "@/contracts/team/finance-capability-keys";
import { STAFF_CAPABILITIES, type StaffCapability, staffCapabilityTierForRole, staffRoleMayHoldCapability } from "@/contracts/team/staff-tiers";

/** The powers that the owner hands out, and which role may hold which. The server checks every change again. */

export const teamCapabilityOrder = STAFF_CAPABILITIES;

/**
 * The type asks for a label for every known capability, so a new one does not compile until it has
 * its text here.
 */
export const teamCapabilityLabels: Record<StaffCapability, string> = {
  "attendance.check_in": "Check members in",
  "attendance.check_out": "Check members out",
  "attendance.correct": "Correct an attendance record",
  "attendance.retrospective": "Record a missed visit (up to seven days)",
  "access.trial.grant": "Grant a member free trial",
  "access.trial.extend": "Extend a member free trial",
  "access.provisional.grant": "Grant provisional (unpaid) access",
  "branch.checkin_settings.manage": "Manage branch check-in settings",
};

/** A capability that a newer server knows is shown by its key. */
export function teamCapabilityLabel(capability: string): string {
  // The cast admits any text as a key and makes the result possibly undefined, which the fallback
  // needs.
  return (teamCapabilityLabels as Partial<Record<string, string>>)[capability] ?? capability;
}

export const teamCapabilityTier = staffCapabilityTierForRole;

/**
 * Filtering the common order keeps the powers of every role in the same sequence.
 */
export function teamCapabilityOptionsForRole(role: string): StaffCapability[] {
  return teamCapabilityOrder.filter((capability) => staffRoleMayHoldCapability(role, capability));
}

/**
 * Asks for the tier and not for the role's name, so it holds for each role that the contracts
 * place in the "admin" tier.
 */
export function canHoldFinanceCapabilities(role: string): boolean {
  return teamCapabilityTier(role) === "admin";
}

export const financePermissionAreaOrder = Object.keys(financeAreaCapabilities) as FinancePermissionArea[];

/**
 * No beginning here is the start of another, so the order of the rows does not matter. A new row
 * that overlaps one has to stand before the shorter one.
 */
const FINANCE_AREA_BEGINNINGS: readonly [beginning: string, area: FinancePermissionArea][] = [
  ["membership_invoices.", "Invoices"],
  ["finance.payment.", "Payments"],
  ["finance.cash_session.", "Cash"],
  ["finance.cash_expense.", "Cash"],
  ["finance.cash_deposit.", "Cash"],
  ["finance.supplier.", "Supplier"],
  ["finance.claim.", "Claims"],
];

/**
 * "finance.claim.read" gives "Claims". A key that matches no row lands in "Receiving accounts", so
 * there is an area for any key.
 */
export function financePermissionArea(capability: string): FinancePermissionArea {
  return areaOf(FINANCE_AREA_BEGINNINGS, capability) ?? "Receiving accounts";
}

export type TeamPermissionArea = "Attendance" | "Finance" | "Measurements" | "Announcements" | "Other";

/**
 * Coarser than the finance areas: everything that begins with "finance." is one area. The last two
 * rows have no dot and so match singular and plural keys.
 */
const TEAM_AREA_BEGINNINGS: readonly [beginning: string, area: TeamPermissionArea][] = [
  ["attendance.", "Attendance"],
  ["access.", "Attendance"],
  ["branch.", "Attendance"],
  ["finance.", "Finance"],
  ["membership_invoices.", "Finance"],
  ["supplier.", "Finance"],
  ["claim.", "Finance"],
  ["receiving_accounts.", "Finance"],
  ["measurement", "Measurements"],
  ["announcement", "Announcements"],
];

export function teamPermissionArea(capability: string): TeamPermissionArea {
  return areaOf(TEAM_AREA_BEGINNINGS, capability) ?? "Other";
}

/**
 * The first matching row wins; no match gives undefined, and each caller puts its own last resort
 * in its place.
 */
function areaOf<Area>(beginnings: readonly [string, Area][], capability: string): Area | undefined {
  return beginnings.find(([beginning]) => capability.startsWith(beginning))?.[1];
}

/** Measurements and announcements are switches for each person, not grants: "toggle" where the owner decides. */
export type SwitchAccess = "always" | "toggle" | "none";

export function measurementAccessForRole(role: string): SwitchAccess {
  return switchAccess(role);
}

export function announcementAccessForRole(role: string): SwitchAccess {
  return switchAccess(role);
}

/**
 * Measurements and announcements share this rule for now; their separate functions let callers
 * name the switch they mean.
 */
function switchAccess(role: string): SwitchAccess {
  const tier = teamCapabilityTier(role);
  if (tier === "admin") return "always";
  // A tier other than these two, or none, ends in "none".
  return tier === "attendance_staff" ? "toggle" : "none";
}
