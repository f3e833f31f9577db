import type { ApiClient } from "@/api/staff-api";
import type { FinanceAttemptRow } from "@/features/finance/kit/attempt/attempt-store";

export type CashCalls = ApiClient["cashSessions"];

export type CashSession = Awaited<ReturnType<CashCalls["list"]>>["sessions"][number];
export type CashSessionDetail = Awaited<ReturnType<CashCalls["detail"]>>;
export type CashSessionRights = CashSession["permissions"];
export type CashMovement = CashSessionDetail["movements"][number];
export type CashHandover = CashSessionDetail["handovers"][number];
export type CashDeposit = CashSessionDetail["deposits"][number];
export type CashStaff = Awaited<ReturnType<CashCalls["staff"]>>["assignments"][number];

/** What a form's entries amount to: the request with the lines that stand for it while it is unclear, or what is wrong with them. */
export type CheckedEntries<Body> = { body: Body; rows: readonly FinanceAttemptRow[]; problem?: never } | { problem: string };
