import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { coercedIntegerFrom, isoDateSchema, nonNegativeInteger, timezoneSchema, uuidText } from "@/contracts/fields/fields";

/** The most months that the member trends give. */
export const gymSummaryMemberTrendsMaxMonths = 24;

export const gymSummaryTodayOutput = v.object({
  businessDate: isoDateSchema,
  timezone: timezoneSchema,
  members: v.object({ active: nonNegativeInteger, archived: nonNegativeInteger }),
  /** Active members only; one with several current periods counts once, by the latest last valid date. */
  periods: v.object({
    activeWithCurrentPeriod: nonNegativeInteger,
    activeWithoutCurrentPeriod: nonNegativeInteger,
    expiringSoon: nonNegativeInteger,
  }),
  /** A visit whose coverage was not evaluated counts in neither `covered` nor `noCurrentPeriod`. */
  visitsToday: v.object({
    total: nonNegativeInteger,
    distinctMembers: nonNegativeInteger,
    covered: nonNegativeInteger,
    noCurrentPeriod: nonNegativeInteger,
    byBranch: v.array(v.object({ branchId: uuidText, branchName: v.string(), total: nonNegativeInteger })),
  }),
});

export const gymSummaryMemberTrendsInput = v.strictObject({ months: v.optional(coercedIntegerFrom(1, gymSummaryMemberTrendsMaxMonths), 12) });

export const gymSummaryMemberTrendsOutput = v.object({
  businessDate: isoDateSchema,
  timezone: timezoneSchema,
  /** In calendar order, the current month last. */
  months: v.pipe(
    v.array(
      v.object({
        month: isoDateSchema,
        /** The month's last day; for the current month a day still to come. */
        monthEnd: isoDateSchema,
        activeMemberships: nonNegativeInteger,
        newMembers: nonNegativeInteger,
        lapsedMemberships: nonNegativeInteger,
      }),
    ),
    v.maxLength(gymSummaryMemberTrendsMaxMonths),
  ),
});

export const gymSummaryContract = {
  today: declare({
    method: "GET",
    path: "/gym-summary/today",
    summary: "Today summary for the selected gym",
    output: gymSummaryTodayOutput,
  }),
  memberTrends: declare({
    method: "GET",
    path: "/gym-summary/member-trends",
    summary: "Member movement for the last business-local months (at most 24) of the selected gym",
    input: gymSummaryMemberTrendsInput,
    output: gymSummaryMemberTrendsOutput,
  }),
};
