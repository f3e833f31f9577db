/*
 * Holds the table of segments that divide the member list, and turns a chosen segment and branch
 * into a query. Each rule gives a label, a filter and, for some, a count out of the gym summary;
 * choiceOf reads the filter from it, and inState builds the rules that follow a single membership
 * state. membershipOf puts an empty membership in place of a missing one, so that its callers need
 * no check.
 */
import type { InferOutput } from "valibot";
import type { gymSummaryTodayOutput } from "@/contracts/gym/gym-summary";
import type { MemberStatus, MembershipFilter } from "@/contracts/members/member-values";
import type { membershipSummarySchema } from "@/contracts/members/members";
import type { MemberChoice } from "@/data/local/chosen-members";
import type { LocalMember } from "@/data/local/readers";

/**
 * The Record type of the table below demands a rule for each of these names, so a new one does not
 * compile without its rule.
 */
export type MemberSegment = "all" | "current" | "expiring" | "scheduled" | "ended" | "none" | "archived";

type MembershipSummary = InferOutput<typeof membershipSummarySchema>;
type GymSummary = Pick<InferOutput<typeof gymSummaryTodayOutput>, "members" | "periods">;

type SegmentRule = {
  label: string;
  /** What the server and the saved copy are asked for. */
  status?: MemberStatus;
  membership?: MembershipFilter;
  /** The gym's own figure, where it has one. */
  countOf?: (summary: GymSummary) => number;
  /** "No members in …" */
  place: string;
};

/** In the order of the chips. */
export const memberSegments: Record<MemberSegment, SegmentRule> = {
  all: { label: "All", countOf: ({ members }) => members.active + members.archived, place: "this gym" },
  current: inState("current", "Current", ({ periods }) => periods.activeWithCurrentPeriod),
  expiring: {
    label: "Expiring",
    status: "active",
    membership: "expiring_soon",
    countOf: ({ periods }) => periods.expiringSoon,
    place: "Expiring",
  },
  scheduled: inState("scheduled", "Scheduled"),
  ended: inState("ended", "Ended"),
  none: inState("none", "No period", ({ periods }) => periods.activeWithoutCurrentPeriod),
  archived: { label: "Archived", status: "archived", countOf: ({ members }) => members.archived, place: "Archived" },
};

/**
 * Only the table's own keys pass: "toString" is refused, which the in operator would let through.
 */
export function isMemberSegment(value: unknown): value is MemberSegment {
  return typeof value === "string" && Object.hasOwn(memberSegments, value);
}

export type MemberFilter = { segment: MemberSegment; branchId: string | null };

/**
 * "expiring" with branchId null gives status "active", membership "expiring_soon" and homeBranchId
 * undefined. For "all", status and membership are undefined too.
 */
export function choiceOf({ segment, branchId }: MemberFilter): MemberChoice {
  const { status, membership } = memberSegments[segment];
  return { status, membership, homeBranchId: branchId ?? undefined };
}

/**
 * One object shared by all members without a membership, so it must not be changed in place.
 */
const NO_MEMBERSHIP: MembershipSummary = { state: "none", expiringSoon: false, planKind: null, startDate: null, lastValidDate: null };

/** A member who waits on this phone to be sent has no membership yet. */
export function membershipOf({ membership }: Pick<LocalMember, "membership">): MembershipSummary {
  return membership ?? NO_MEMBERSHIP;
}

/**
 * Asks for active members only: an archived member whose period has ended belongs to "archived",
 * not to "ended".
 */
function inState(state: MembershipSummary["state"], label: string, countOf?: SegmentRule["countOf"]): SegmentRule {
  return { label, status: "active", membership: state, countOf, place: label };
}
