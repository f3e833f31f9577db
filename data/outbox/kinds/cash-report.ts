/*
 * Describes how a payment report waits on the phone and is sent later, and builds the save that is
 * queued. The builder makes two things of one report: the payload that will be sent, and a
 * payment_reports row with status "pending" for the screen. Gaps in the payload are filled only on
 * sending, so the queue holds what was entered. Nothing is kept of the server's answer, since
 * answers is null.
 */
import { newRequestKey } from "@/api/request-key";
import type { ApiClient } from "@/api/staff-api";
import { type Enqueue, localOptimisticId, rowOf, savedNow } from "@/data/outbox/local-rows";
import type { OfflineKind } from "@/data/outbox/offline-kind";

/**
 * Taken from the API client's own signature, so that it follows the client; send casts to it.
 */
type ReportInput = Parameters<ApiClient["membershipPayments"]["report"]>[0];

/** What is sent of a payment report, without its request key. */
export type CashReport = {
  memberId: string;
  receivingBranchId: string;
  amountMinor: number;
  currency: string;
  method: string;
  reportedMoneyAt: string | null;
  reportedExternalReference: string | null;
};

export const reportPendingDeniedCopy =
  "This staff account cannot record pending payments for this gym. Ask an owner for payment-report access. The server enforces the same rule.";

/**
 * A report names a member who may be queued too, so the type also demands the memberRefused
 * sentence.
 */
export const cashReport: OfflineKind<CashReport> = {
  label: "Cash report",
  right: {
    of: "reportPending",
    denied: reportPendingDeniedCopy,
    deniedAtBranch:
      "Offline cash reports for this receiving branch need the payment-report permission there. This phone’s last synced copy shows the account lacks it. Ask an owner for payment-report access at that branch, sync online, then save offline.",
  },
  table: "payment_reports",
  needs: ["memberId", "receivingBranchId", "amountMinor"],
  copy: {
    incomplete: "This cash report is missing its amount or branch. Discard it and record again.",
    refused: "The server refused this cash report.",
    memberRefused: "The member for this cash report still needs attention. Resolve the new member first, then retry.",
  },
  answers: null,
  // The payload comes back from storage, so empty values are settled here. With || an empty string
  // counts as missing as well: a currency of "" is sent as "INR", a reportedMoneyAt of "" as null.
  send: (api, { currency, method, reportedMoneyAt, reportedExternalReference, ...report }, { id }) =>
    api.membershipPayments.report({
      ...report,
      currency: currency || "INR",
      method: method || "cash",
      reportedMoneyAt: reportedMoneyAt || null,
      reportedExternalReference: reportedExternalReference || null,
      requestKey: id,
    } as ReportInput),
};

type NewCashReport = CashReport & { key?: string; memberDisplayName?: string };

/**
 * The member's name serves the local row alone; taken out here, it never reaches the payload.
 */
export function buildCashReportEnqueue({ key = newRequestKey("cashReport"), memberDisplayName, ...report }: NewCashReport): Enqueue<"cashReport"> {
  const { memberId, receivingBranchId, amountMinor, currency, method, reportedMoneyAt, reportedExternalReference } = report;
  const id = localOptimisticId(key);
  const shown = { id, memberId, memberName: memberDisplayName ?? "", amountMinor, currency, method, reportedMoneyAt, status: "pending", _offline: true };
  // The payload names its fields one by one, so anything extra that a caller's object carries is
  // not queued. A new field of CashReport must be added here too, or it is not sent.
  return {
    id: key,
    kind: "cashReport",
    payload: { memberId, receivingBranchId, amountMinor, currency, method, reportedMoneyAt, reportedExternalReference },
    ...savedNow(),
    optimistic: [rowOf("payment_reports", { id, member_id: memberId, payload: JSON.stringify(shown) })],
  };
}
