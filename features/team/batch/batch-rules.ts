/*
 * Holds the rules of the batch forms without any screen or network code: what can be offered, what
 * must be sent, and how an answer is put into words. For grants, the role narrows the groups, and
 * the chosen capabilities and scopes are multiplied into pairs and split by what is held. For
 * revokes, the roster is turned into people with their grants. The failure functions sort an error
 * into already or refused, which runBatch merges into the line of the item that failed.
 */
import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import type { StaffCapability } from "@/contracts/team/staff-tiers";
import { type BranchRef, branchScopeName, type GrantScope, hasActiveTeamGrant, type TeamAssignment } from "@/features/team/model/permission-model";
import { teamCapabilityLabel, teamCapabilityOptionsForRole } from "@/features/team/model/permission-tables";

/** Many attendance grants at once. Unlike a run of the permissions page, a batch goes on after a refusal. */

export type RosterGrant = { grantId: string; assignmentId: string; displayName: string; capability: StaffCapability; branchId: GrantScope };

/**
 * The holder's id and name are repeated in each grant, so a grant can be described or sent after
 * the lists have been flattened.
 */
export type PersonWithGrants = { assignmentId: string; displayName: string; grants: RosterGrant[] };

/** The attendance grants of each person who has one. */
export function rosterGrants(assignments: readonly TeamAssignment[]): PersonWithGrants[] {
  // People without grants are dropped here, so an empty result means that the roster holds no
  // grant at all.
  return assignments
    .filter(({ staffCapabilities }) => staffCapabilities.length > 0)
    .map(({ assignmentId, displayName, staffCapabilities }) => ({
      assignmentId,
      displayName,
      grants: staffCapabilities.map(({ id, capability, branchId }) => ({ grantId: id, assignmentId, displayName, capability, branchId })),
    }));
}

export function describeRosterGrant({ displayName, capability, branchId }: RosterGrant, branches: readonly BranchRef[]): string {
  return `${displayName}: ${describeBatchGrantItem({ capability, branchId }, branches)}`;
}

type BatchGrantGroup = { id: string; label: string; capabilities: readonly StaffCapability[] };

/**
 * Fixes the order and headings on the form. A capability that a role may hold but that stands in
 * no group could not be ticked; the tests compare both lists for this reason.
 */
export const batchGrantGroups: readonly BatchGrantGroup[] = [
  {
    id: "attendance",
    label: "Attendance recording",
    capabilities: ["attendance.check_in", "attendance.check_out", "attendance.correct", "attendance.retrospective"],
  },
  {
    id: "trial-access",
    label: "Trial and provisional access",
    capabilities: ["access.trial.grant", "access.trial.extend", "access.provisional.grant"],
  },
  { id: "checkin-settings", label: "Check-in settings", capabilities: ["branch.checkin_settings.manage"] },
];

/**
 * Copies each group with the capabilities that the role may hold and then drops the groups left
 * empty, so no heading stands without rows. The shared table itself is not changed.
 */
export function batchGroupsForRole(role: string): BatchGrantGroup[] {
  const options = teamCapabilityOptionsForRole(role);
  return batchGrantGroups
    .map((group) => ({ ...group, capabilities: group.capabilities.filter((capability) => options.includes(capability)) }))
    .filter(({ capabilities }) => capabilities.length > 0);
}

/**
 * One call to send: a null branchId means the whole business.
 */
export type BatchGrantItem = { capability: StaffCapability; branchId: GrantScope };

type BatchGrantChoice = {
  assignment: TeamAssignment;
  capabilities: readonly StaffCapability[];
  scopes: readonly GrantScope[];
  /** For the names in the review. */
  branches?: readonly BranchRef[];
};

/** Each capability at each scope; only a grant of exactly that scope counts as held. */
export function planBatchGrant({ assignment, capabilities, scopes }: BatchGrantChoice): { items: BatchGrantItem[]; alreadyHeld: BatchGrantItem[] } {
  // The capability is the outer loop. With correct and check_in at [null, main] the order is
  // correct@all, correct@main, check_in@all, check_in@main, and the batch is sent in that order.
  const pairs = capabilities.flatMap((capability) => scopes.map((branchId) => ({ capability, branchId })));
  const isHeld = ({ capability, branchId }: BatchGrantItem) => hasActiveTeamGrant(assignment, capability, branchId);
  // Each pair lands in exactly one of the two lists, so their lengths add up to capabilities times
  // scopes.
  return { items: pairs.filter((pair) => !isHeld(pair)), alreadyHeld: pairs.filter(isHeld) };
}

/**
 * Unique within a plan as long as no capability or scope is chosen twice. It serves as the React
 * key in the review.
 */
export function batchGrantKey({ capability, branchId }: BatchGrantItem): string {
  return `${capability}@${branchId ?? "all"}`;
}

export function describeBatchGrantItem({ capability, branchId }: BatchGrantItem, branches: readonly BranchRef[]): string {
  return `${teamCapabilityLabel(capability)} — ${branchScopeName(branchId, branches)}`;
}

export type BatchOutcome = "applied" | "already" | "refused";
/**
 * A failure cannot have the outcome applied. The copy is left out for already, where the label
 * says enough.
 */
export type BatchFailure = { outcome: Exclude<BatchOutcome, "applied">; copy?: string };

const ALREADY: BatchFailure = { outcome: "already" };
const refused = (copy: string): BatchFailure => ({ outcome: "refused", copy });

/**
 * A grant that is revoked or not found counts as already, because the aim is reached: the person
 * no longer has it. Other errors, a lost answer included, become refused with a text to show.
 */
export function batchRevokeFailure(error: unknown): BatchFailure {
  switch (readFailure<RefusalOf<"staffCapabilities.revoke">>(error).reason) {
    case "staff capability grant is already revoked":
    case "staff capability grant not found":
      return ALREADY;
  }
  return refused(
    readFailure(error).kind === "forbidden" ? "Only the owner can revoke staff permissions." : "The permission could not be revoked. Refresh and try again.",
  );
}

/**
 * Matches the exact reason texts of the server's refusals. A reason without a case falls through
 * to the general text below, or to the owner text when the right is missing.
 */
export function batchGrantFailure(error: unknown): BatchFailure {
  switch (readFailure<RefusalOf<"staffCapabilities.grant">>(error).reason) {
    case "active staff capability grant already exists":
      return ALREADY;
    case "this staff tier cannot hold the requested capability":
      return refused("That permission is above this staff member’s role tier.");
    case "active non-owner staff assignment not found":
    case "branch not found":
      return refused("That staff member or branch is no longer eligible. Refresh and choose again.");
    case "target branch is deactivated":
      return refused("That branch is deactivated. Choose an active branch.");
  }
  return refused(
    readFailure(error).kind === "forbidden" ? "Only the owner can grant staff permissions." : "The permission could not be granted. Refresh and try again.",
  );
}

type BatchCounts = { applied: number; already: number; refused: number; total: number };

/** "2 revoked, 1 already gone (of 3)." */
export function batchSummaryCopy({ applied, already, refused: refusals, total }: BatchCounts, verb: "revoked" | "granted"): string {
  // The applied count is named even at 0, so the summary does not start with a lesser outcome. The
  // other two appear only above 0.
  const parts = [`${applied} ${verb}`];
  if (already > 0) parts.push(`${already} ${verb === "revoked" ? "already gone" : "already active"}`);
  if (refusals > 0) parts.push(`${refusals} refused`);
  return `${parts.join(", ")} (of ${total}).`;
}
