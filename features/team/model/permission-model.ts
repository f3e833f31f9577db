/*
 * Answers questions about the grants of people in the gym and turns them into the texts of the
 * team screens. The functions are pure: they take assignments or grant records, leave their input
 * as it is and return new lists, labels or a yes or no. Labels for scopes all run through
 * scopeName, and the area of a grant comes from the permission tables by the beginning of its key.
 */
import type { InferOutput } from "valibot";
import type { financeCapabilityGrantOutput } from "@/contracts/team/finance-capabilities";
import type { teamStaffAssignmentOutput } from "@/contracts/team/team-staff";
import { type TeamPermissionArea, teamCapabilityLabel, teamPermissionArea } from "./permission-tables";

/** One person's work in the gym, with the grants in force. */
export type TeamAssignment = InferOutput<typeof teamStaffAssignmentOutput>;
/** A finance grant of anybody in the gym, also a revoked one. */
export type FinanceGrantRecord = InferOutput<typeof financeCapabilityGrantOutput>;
export type BranchRef = { id: string; name: string };

/** One branch, or null for the whole gym. They are different scopes everywhere: neither covers the other. */
export type GrantScope = string | null;

type ListedGrant = { branchId: GrantScope; branchName: string | null };

/**
 * Owners are left out, as they are not granted anything here; so is anybody whose status is not
 * active.
 */
export function teamGrantTargets(assignments: readonly TeamAssignment[]): TeamAssignment[] {
  return assignments.filter(({ status, role }) => status === "active" && role !== "owner");
}

/**
 * Unlike teamGrantTargets it also finds an owner. An unknown id and work that has ended both give
 * null.
 */
export function resolveActiveAssignment(assignments: readonly TeamAssignment[], assignmentId: string): TeamAssignment | null {
  return assignments.find((assignment) => assignment.assignmentId === assignmentId && assignment.status === "active") ?? null;
}

/**
 * Compares the scope exactly. A grant for null does not answer for a single branch, so a caller
 * who wants either has to ask twice.
 */
export function hasActiveTeamGrant({ staffCapabilities }: TeamAssignment, capability: string, branchId: GrantScope): boolean {
  return staffCapabilities.some((grant) => grant.capability === capability && grant.branchId === branchId);
}

export function hasActiveFinanceGrant({ financeGrants }: TeamAssignment, capability: string, branchId: GrantScope): boolean {
  return financeGrants.some((grant) => grant.capability === capability && grant.branchId === branchId);
}

/**
 * For display only, since different ids can share their first eight characters.
 * "22222222-2222-4222-8222-222222222222" becomes "22222222".
 */
export function shortId(id: string): string {
  return id.replaceAll("-", "").slice(0, 8);
}

/**
 * For grants that carry no branch name. A branch missing from the list is shown by its short id.
 */
export function branchScopeName(branchId: GrantScope, branches: readonly BranchRef[]): string {
  return scopeName(branchId, branches.find(({ id }) => id === branchId)?.name);
}

export function grantScopeLabel({ branchId, branchName }: ListedGrant): string {
  return scopeName(branchId, branchName);
}

/**
 * Does not use scopeName, because a missing home branch means "Not set" and not the whole gym.
 */
export function homeBranchLabel({ homeBranchId, homeBranchName }: Pick<TeamAssignment, "homeBranchId" | "homeBranchName">): string {
  return homeBranchName || (homeBranchId ? unnamedBranch(homeBranchId) : "Not set");
}

/**
 * Null is settled first, so a name is looked at only for a single branch. An empty name counts as
 * missing, like null or undefined.
 */
function scopeName(branchId: GrantScope, name: string | null | undefined): string {
  return branchId ? name || unnamedBranch(branchId) : "All branches";
}

const unnamedBranch = (branchId: string) => `Branch ${shortId(branchId)}`;

/** "front_desk" reads "Front Desk". */
export function teamRoleLabel(role: string): string {
  // Underscores have to become spaces first, since the pattern finds a word by the space before
  // it. Letters inside a word keep their case.
  return role.replaceAll("_", " ").replace(/(^|\s)\S/g, (start) => start.toUpperCase());
}

/**
 * Sets the order of the summary lines. Grants of the areas "Announcements" and "Other" get no
 * line.
 */
const SUMMARISED_AREAS: readonly TeamPermissionArea[] = ["Attendance", "Finance", "Measurements"];

/** What a person may do, in one line for each area. */
export function assignmentPermissionGroups({ staffCapabilities, financeGrants }: TeamAssignment): { area: TeamPermissionArea; summary: string }[] {
  // The area follows from the key and not from the list that a grant came in, so both lists can be
  // counted together.
  const grants = [...staffCapabilities, ...financeGrants];
  return SUMMARISED_AREAS.flatMap((area) => {
    const held = grants.filter(({ capability }) => teamPermissionArea(capability) === area);
    // An area without grants vanishes from the result instead of reading "0 permissions".
    return held.length > 0 ? [{ area, summary: teamPermissionGroupSummary(area, held) }] : [];
  });
}

/** "Attendance · 2 permissions · 1 branch" */
export function teamPermissionGroupSummary(area: TeamPermissionArea, grants: readonly Pick<ListedGrant, "branchId">[]): string {
  // Permissions are counted by grant, branches by distinct scope: one power for two branches reads
  // "2 permissions · 2 branches".
  const branches = countDistinctPermissionBranches(grants);
  return `${area} · ${grants.length} ${grants.length === 1 ? "permission" : "permissions"} · ${branches} ${branches === 1 ? "branch" : "branches"}`;
}

/** All grants for the whole gym count as one more branch. */
export function countDistinctPermissionBranches(grants: readonly Pick<ListedGrant, "branchId">[]): number {
  // A set keeps null as a value of its own, however many grants have it.
  return new Set(grants.map(({ branchId }) => branchId)).size;
}

export function grantHistory({ staffCapabilities }: TeamAssignment): { id: string; label: string; scope: string; grantedAt: string }[] {
  // map makes a new array, so the sort does not reorder the assignment's own list.
  return staffCapabilities
    .map((grant) => ({ id: grant.id, label: teamCapabilityLabel(grant.capability), scope: grantScopeLabel(grant), grantedAt: grant.grantedAt }))
    .sort((a, b) => Date.parse(b.grantedAt) - Date.parse(a.grantedAt));
}

/** The finance grants of a person, those in force first, then the newest. */
export function financeHistoryForAssignment(grants: readonly FinanceGrantRecord[], assignmentId: string): FinanceGrantRecord[] {
  // The lower rank comes first. When two ranks are equal their difference is 0, and the comparison
  // goes on to the dates.
  const rank = ({ status }: FinanceGrantRecord) => (status === "active" ? 0 : 1);
  // The dates are compared as text, which gives the right order as long as they share one ISO
  // format and time zone. filter has made a copy, so the caller's list keeps its order.
  return grants
    .filter((grant) => grant.assignmentId === assignmentId)
    .sort((a, b) => rank(a) - rank(b) || (a.grantedAt < b.grantedAt ? 1 : a.grantedAt > b.grantedAt ? -1 : 0));
}
