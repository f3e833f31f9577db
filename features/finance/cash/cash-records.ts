/*
 * Names the records of the cash drawers, derived from what the API client's calls return, so that
 * a changed contract shows up as type errors where the records are used.
 */
import type { ApiClient } from "@/api/staff-api";

export type CashCalls = ApiClient["cashSessions"];

export type CashSession = Awaited<ReturnType<CashCalls["list"]>>["sessions"][number];
export type CashSessionDetail = Awaited<ReturnType<CashCalls["detail"]>>;
export type CashSessionRights = CashSession["permissions"];
export type CashMovement = CashSessionDetail["movements"][number];
export type CashHandover = CashSessionDetail["handovers"][number];
export type CashDeposit = CashSessionDetail["deposits"][number];
export type CashStaff = Awaited<ReturnType<CashCalls["staff"]>>["assignments"][number];
