/*
 * Decides who can be moved or ended, what a move carries along, and what to say when either is
 * refused. teamGrantsThatMove is the shared core: the form counts its result, movedTo rewrites
 * those grants, and assignmentMoveAttemptEntity builds the move's identity from their ids.
 * Failures go through a refusal function that turns server text into a short key, then to that
 * key's sentence, or to general wording when no key fits. The functions hold no state and leave
 * their arguments unchanged.
 */
import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { REASON_MAX_LENGTH } from "@/contracts/fields/typed-texts";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import type { TeamAssignment } from "@/features/team/model/permission-model";
import { teamWriteFailureCopy } from "@/features/team/model/team-write-failure";
import { withPlainSigns } from "@/ui/forms/plain-signs";

type Branch = { id: string; name: string; status: string };

export function canMoveAssignment({ status, role }: TeamAssignment): boolean {
  return status === "active" && role !== "owner";
}

export function canEndAssignment({ status, role }: TeamAssignment): boolean {
  return status === "active" && role !== "owner";
}

/**
 * Leaves out the current home branch and whatever is not active, so the result may be empty. With
 * no home branch, every active one is offered.
 */
export function teamMoveBranchOptions({ homeBranchId }: TeamAssignment, branches: readonly Branch[]): Branch[] {
  return branches.filter(({ id, status }) => status === "active" && id !== homeBranchId);
}

/** The grants at the home branch, which move with it. Grants for all branches stay as they are. */
export function teamGrantsThatMove({ homeBranchId, staffCapabilities, financeGrants }: TeamAssignment) {
  // Without the null check, somebody with no home branch would match every all-branch grant, as
  // both ids are null.
  const moves = ({ branchId }: { branchId: string | null }) => homeBranchId !== null && branchId === homeBranchId;
  return { staff: staffCapabilities.filter(moves), finance: financeGrants.filter(moves) };
}

/** Somebody after a move, with the grants that moved along. */
export function movedTo(assignment: TeamAssignment, branchId: string, branches: readonly Branch[]): TeamAssignment {
  // A branch missing from the list still becomes the home, with a null name.
  const branchName = branches.find(({ id }) => id === branchId)?.name ?? null;
  const { staff, finance } = teamGrantsThatMove(assignment);
  // Matches by object identity, so moved must hold the very objects in grants; filter keeps them.
  // Grants that stay are passed on as the same objects.
  const scoped = <Grant extends object>(grants: readonly Grant[], moved: readonly Grant[]) =>
    grants.map((grant) => (moved.includes(grant) ? { ...grant, branchId, branchName } : grant));
  return {
    ...assignment,
    homeBranchId: branchId,
    homeBranchName: branchName,
    staffCapabilities: scoped(assignment.staffCapabilities, staff),
    financeGrants: scoped(assignment.financeGrants, finance),
  };
}

/** What makes it the same move: not its reason, but whatever would change what it does. */
export function assignmentMoveAttemptEntity({ assignment, toBranchId }: { assignment: TeamAssignment; toBranchId: string }): string {
  const { staff, finance } = teamGrantsThatMove(assignment);
  // Sorted, so that the same grants in another order still give the same entity.
  const grantIds = [...staff, ...finance].map(({ id }) => id).sort();
  const { assignmentId, homeBranchId, startsAt } = assignment;
  return [assignmentId, toBranchId, `from:${homeBranchId ?? "none"}`, `start:${startsAt}`, `grants:${grantIds.join(",")}`].join(":");
}

export function staffMoveSavedCopy({ displayName, toBranchName, replayed }: { displayName: string; toBranchName: string; replayed: boolean }): string {
  return replayed ? `${displayName} is already based at ${toBranchName}.` : `${displayName} now has ${toBranchName} as their home branch.`;
}

/** The name to the letter, capitals included; signs that look the same count as the same. */
export function endAssignmentConfirmed(typed: string, displayName: string): boolean {
  return asSeen(typed) === asSeen(displayName);
}

/**
 * Order matters: signs are made plain first, so that a no-break space joins in the collapsing of
 * space runs. normalize() makes an é written as letter and accent equal the single character, and
 * trim drops the ends.
 */
function asSeen(name: string): string {
  return withPlainSigns(name).normalize().replace(/ +/g, " ").trim();
}

/**
 * Trims before cutting, so leading blanks use up none of the limit. A blank draft gives undefined,
 * which lets the caller leave the field out.
 */
export function endAssignmentReason(draft: string): string | undefined {
  return draft.trim().slice(0, REASON_MAX_LENGTH) || undefined;
}

export const teamMoveRefusalCopy = {
  stale: "This staff member changed since the page loaded. Reload and try again.",
  "already-there": "They are already at that branch.",
  "target-deactivated": "The target branch is deactivated. Choose an active branch.",
  "not-found": "That staff member or branch no longer exists. Refresh and retry.",
  ended: "This assignment has ended, so it cannot move.",
  forbidden: "Only the owner can move a staff home branch.",
};

/**
 * Compares the server's text literally, so a reworded reason falls through. The kind of failure is
 * asked last: a 403 that says the assignment has ended becomes "ended", a bare 403 "forbidden".
 */
export function teamMoveRefusal(error: unknown): keyof typeof teamMoveRefusalCopy | "other" {
  switch (readFailure<RefusalOf<"teamStaff.moveBranch">>(error).reason) {
    case "staff branch move changed; reload the staff member":
      return "stale";
    case "staff member is already at this branch":
      return "already-there";
    case "target branch is deactivated":
      return "target-deactivated";
    case "staff assignment not found":
    case "branch not found":
      return "not-found";
    case "staff assignment has ended":
      return "ended";
  }
  return readFailure(error).kind === "forbidden" ? "forbidden" : "other";
}

export const teamEndRefusalCopy = {
  "already-ended": "This assignment had already ended. Refresh the roster.",
  "open-cash-session": "This person holds an open cash session. Close it, or hand it over and let the incoming staff acknowledge, before ending access.",
  "pending-handover": "A handover is still waiting for acknowledgement. Complete it before ending access.",
  "owner-assignment": "The owner assignment cannot end: ownership transfer is not built.",
  "not-found": "That assignment no longer exists. Refresh the roster.",
  forbidden: "Only the owner can end a staff assignment.",
};

/**
 * Same order as for moves, with reasons of its own: a named reason wins over the forbidden kind.
 */
export function teamEndRefusal(error: unknown): keyof typeof teamEndRefusalCopy | "other" {
  switch (readFailure<RefusalOf<"teamStaff.endAssignment">>(error).reason) {
    case "assignment already ended":
      return "already-ended";
    case "assignment_has_open_cash_session":
      return "open-cash-session";
    case "assignment_has_pending_handover":
      return "pending-handover";
    case "owner assignment cannot end":
      return "owner-assignment";
    case "staff assignment not found":
      return "not-found";
  }
  return readFailure(error).kind === "forbidden" ? "forbidden" : "other";
}

export function moveFailureCopy(error: unknown): string {
  const refusal = teamMoveRefusal(error);
  return refusal === "other" ? unnamedFailureCopy(error) : teamMoveRefusalCopy[refusal];
}

export function endFailureCopy(error: unknown): string {
  const refusal = teamEndRefusal(error);
  return refusal === "other" ? unnamedFailureCopy(error) : teamEndRefusalCopy[refusal];
}

/**
 * An unclear outcome is asked about first, since the write may have gone through. A 503 lands
 * there; a 429 gets the team's general wording.
 */
function unnamedFailureCopy(error: unknown): string {
  return classifyWriteFailure(error) === "ambiguous" ? ambiguousSaveCopy : teamWriteFailureCopy(error);
}
