/*
 * Puts permission plans and their results into words, and sorts failed writes into outcomes. Plan
 * entries and calls share one description, the capability label followed by the scope name, so a
 * change reads the same in the groups, the skip notices and the list of steps. A failure is first
 * matched by the server's reason, then by the general class of the failed write. The outcome
 * decides which text fits: refused, or possibly applied.
 */
import { readFailure } from "@/api/read-failure";
import type { RefusalOf } from "@/contracts/contract";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { financeCapabilityLabel } from "@/features/finance/kit/finance-capabilities";
import { type BranchRef, branchScopeName, type GrantScope } from "@/features/team/model/permission-model";
import { teamCapabilityLabel } from "@/features/team/model/permission-tables";
import { type ApplyItem, type PermissionPlan, type PlannedCall, pendingItemKey } from "./permission-plan";

/** How the plan and what became of it read. */

type Described = { kind: "staff" | "finance"; capability: string; branchId: GrantScope };

/** "Check members in — All branches" */
export function describeAdd({ kind, capability, branchId }: Described, branches: readonly BranchRef[]): string {
  const label = kind === "staff" ? teamCapabilityLabel(capability) : financeCapabilityLabel(capability);
  return `${label} — ${branchScopeName(branchId, branches)}`;
}

export function describeCall(call: PlannedCall, branches: readonly BranchRef[]): string {
  // A planned call has an action in place of a kind, so the kind is derived from the area to pick
  // the right label function.
  return describeAdd({ kind: areaOfCall(call) === "Attendance" ? "staff" : "finance", capability: call.capability, branchId: call.branchId }, branches);
}

export const plannedCallDescription = describeCall;

export type PlannedCallGroup = { area: "Attendance" | "Finance"; adds: string[]; removes: string[] };

export function groupPlannedCalls(calls: readonly PlannedCall[], branches: readonly BranchRef[]): PlannedCallGroup[] {
  // The areas come out in this fixed order, whatever the order of the calls, and an area without
  // calls gives no group.
  return (["Attendance", "Finance"] as const).flatMap((area) => {
    const own = calls.filter((call) => areaOfCall(call) === area);
    // Splits the area's calls by direction and keeps the order in which they were passed within
    // each half.
    const texts = (removing: boolean) => own.filter((call) => isRemoval(call) === removing).map((call) => describeCall(call, branches));
    return own.length > 0 ? [{ area, adds: texts(false), removes: texts(true) }] : [];
  });
}

const areaOfCall = ({ action }: PlannedCall) => (action === "grant-staff" || action === "revoke-staff" ? "Attendance" : "Finance");
/**
 * Relies on grantId being present on the removal variants of PlannedCall and on no other.
 */
const isRemoval = (call: PlannedCall) => "grantId" in call;

/** Why a staged edit needs no call. */
export function planSkipNotices({ alreadyHeld, cancelledPairs, staleRevokes }: PermissionPlan, branches: readonly BranchRef[]): string[] {
  return [
    ...alreadyHeld.map((add) => `Already in place: ${describeAdd(add, branches)}.`),
    ...cancelledPairs.map((add) => `Cancelled out (remove + add the same scope): ${describeAdd(add, branches)}.`),
    ...staleRevokes.map((revoke) => `Already gone: ${describeAdd(revoke, branches)}.`),
  ];
}

/** Unique within one run. */
export function applyItemKey(item: ApplyItem): string {
  if (item.kind !== "call") return `${item.kind}:${item.value}`;
  const { call } = item;
  // A removal is identified by its grant, an add by capability and scope; staging holds neither
  // twice. The action in front keeps a staff and a finance step apart, as in
  // "grant-staff:attendance.check_in@all".
  return `${call.action}:${"grantId" in call ? call.grantId : pendingItemKey(call)}`;
}

export function applyItemDescription(item: ApplyItem, branches: readonly BranchRef[]): string {
  if (item.kind === "call") return describeCall(item.call, branches);
  return item.kind === "measurement" ? "Measurements" : "Announcements";
}

/** "already": the server had it so. "unknown": no definite answer came, so that it may have been applied. */
export type ApplyOutcome = "applied" | "already" | "refused" | "unknown";
type FailureOutcome = Exclude<ApplyOutcome, "applied">;

/**
 * Reasons which show that the wanted grant exists, so that a failed grant has still reached its
 * goal.
 */
const GRANTED_ALREADY: readonly RefusalOf<"staffCapabilities" | "financeCapabilities">[] = [
  "active staff capability grant already exists",
  "active finance capability grant already exists",
];
/**
 * "Not found" is listed too: for a removal, a missing grant is as good as a revoked one.
 */
const REVOKED_ALREADY: readonly RefusalOf<"staffCapabilities" | "financeCapabilities">[] = [
  "staff capability grant is already revoked",
  "finance capability grant is already revoked",
  "staff capability grant not found",
  "finance capability grant not found",
];

export function grantFailureOutcome(error: unknown): FailureOutcome {
  return failureOutcome(error, GRANTED_ALREADY);
}

export function revokeFailureOutcome(error: unknown): FailureOutcome {
  return failureOutcome(error, REVOKED_ALREADY);
}

function failureOutcome(error: unknown, already: readonly string[]): FailureOutcome {
  // The reason is checked first because it is more definite than the status. A 502 saying "finance
  // capability grant is already revoked" settles a removal, although the status by itself would
  // leave the outcome unknown. The match is on the whole string.
  if (already.includes(readFailure(error).reason)) return "already";
  // Only an ambiguous failure becomes "unknown": a timeout with status 408 or an error without an
  // answer, for instance, but not 403 or 429.
  return classifyWriteFailure(error) === "ambiguous" ? "unknown" : "refused";
}

/** "2 applied, 1 already in place, 1 refused." */
export function permissionResultsSummary({ applied, already, unknown, refused }: Record<ApplyOutcome, number>): string {
  const others = [
    { count: already, words: "already in place" },
    { count: unknown, words: "not confirmed" },
    { count: refused, words: "refused" },
  ];
  // Each part brings its own leading comma, so the parts can be joined without a separator:
  // applied 2, already 0, refused 1 gives "2 applied, 1 refused."
  const named = others.filter(({ count }) => count > 0).map(({ count, words }) => `, ${count} ${words}`);
  return `${applied} applied${named.join("")}.`;
}

export function applyRefusalCopy(item: ApplyItem): string {
  if (item.kind !== "call") return `The ${item.kind} permission could not be changed.`;
  // Saying that the permission is still in place fits a refusal only; the removal of a grant that
  // is gone already has the outcome "already".
  return isRemoval(item.call) ? "The removal was refused; the permission is still in place." : "The server refused this grant. Nothing changed for it.";
}

/**
 * For the outcome "unknown". The step may have taken effect, so each text asks for a check before
 * the change is sent again.
 */
export function applyUnconfirmedCopy(item: ApplyItem): string {
  if (item.kind === "measurement") return "Their measurements setting may have changed — check it before retrying.";
  if (item.kind === "announcement") return "Their announcement setting may have changed — check it before retrying.";
  return "This change may have been applied — check the grants before retrying.";
}
