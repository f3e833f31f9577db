/** The durations that a plan, a period or an invoice can have, shortest first. */
export const PLAN_KINDS = ["monthly", "quarterly", "half_yearly", "yearly"] as const;

export type PlanKind = (typeof PLAN_KINDS)[number];

/** The branches that a plan or period covers: the member's home branch, the selected ones, or every branch. */
export const PLAN_SCOPES = ["home", "selected", "all"] as const;

export type MembershipPlanScope = (typeof PLAN_SCOPES)[number];

export const PLAN_LABEL_MAX_LENGTH = 100;

export const PLAN_REASON_MAX_LENGTH = 200;

/** The longest reason for starting a membership period on another day than the suggested one. */
export const PERIOD_REASON_MAX_LENGTH = 200;

export const PLAN_PRICE_MAX_MINOR = 100_000_000_000;

export const PLAN_BRANCHES_MAX = 50;
