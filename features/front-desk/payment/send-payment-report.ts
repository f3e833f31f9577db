import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import type { Scope } from "@/data/local/scopes/scope-store";
import { buildCashReportEnqueue } from "@/data/outbox/kinds/cash-report";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { type Kept, keepOnPhone, sendOrKeep } from "@/data/saves/send-or-keep";
import { memberIdOnServer } from "@/features/front-desk/check-in/member-id-on-server";
import {
  frozenPaymentReportInput,
  mapPaymentFailure,
  offlineGateNetworkFailure,
  type PaymentAttempt,
  type PaymentFailureKind,
  paymentAttemptAfterFailure,
  paymentReportFailureCopy,
  serverDetailFor,
} from "./payment-submission";

export type ReportAnswer = Awaited<ReturnType<ApiClient["membershipPayments"]["report"]>>;
export type PaymentFailure = { kind: keyof typeof paymentReportFailureCopy; detail?: string };

export function paymentFailureText({ kind, detail }: PaymentFailure): string {
  return detail ? `${paymentReportFailureCopy[kind]} ${detail}` : paymentReportFailureCopy[kind];
}

/**
 * - recorded: the server has the report
 * - queued: the phone keeps it and sends it later
 * - failed: `kept` is the attempt to send again as it is, or null where the server refused it for good
 */
type SentReport =
  | { status: "recorded"; answer: ReportAnswer }
  | { status: "queued" }
  | { status: "failed"; kept: PaymentAttempt | null; kind: PaymentFailureKind; failure: PaymentFailure };

/** One request, always of the attempt as it was first made, and what becomes of it. Never fails. */
export async function sendPaymentReport(scope: Scope, attempt: PaymentAttempt): Promise<SentReport> {
  const { input, requestKey, summary } = attempt;
  const memberId = await memberIdOnServer({ ...scope, memberId: input.memberId });
  const isMemberWaiting = isLocalOptimisticId(memberId);
  const report = () => {
    const { membershipPayments } = gymApi(scope.businessId);
    return membershipPayments.report({ ...frozenPaymentReportInput(attempt), memberId } as Parameters<typeof membershipPayments.report>[0]);
  };
  if (input.method !== "cash") {
    // Nothing is sent of it, and only cash can follow the member through the outbox.
    if (isMemberWaiting) return { status: "failed", kept: paymentAttemptAfterFailure(attempt, "invalid"), kind: "invalid", failure: { kind: "member-waits" } };
    try {
      return { status: "recorded", answer: await report() };
    } catch (error) {
      return refusalOf(attempt, error) ?? hold(attempt, { kind: "offline-method" });
    }
  }
  const sent = await sendOrKeep({
    live: isMemberWaiting ? null : report,
    classify: (error) => refusalOf(attempt, error),
    keep: () => keepOnPhone(scope, buildCashReportEnqueue({ ...input, key: requestKey, memberDisplayName: summary.memberLabel }), input.receivingBranchId),
  });
  if (sent.kind === "saved") return { status: "recorded", answer: sent.answer };
  return sent.kind === "failed" ? sent.failure : keptReport(attempt, sent.kept);
}

/** Null when no answer came. */
function refusalOf(attempt: PaymentAttempt, error: unknown): Extract<SentReport, { status: "failed" }> | null {
  const kind = mapPaymentFailure(error);
  if (kind === "network") return null;
  return { status: "failed", kept: paymentAttemptAfterFailure(attempt, kind), kind, failure: { kind, detail: serverDetailFor(kind, error) } };
}

function keptReport(attempt: PaymentAttempt, kept: Kept): SentReport {
  if (kept.kind === "queued") return { status: "queued" };
  // Where nothing was stored either, all that is known is the lost answer.
  return hold(attempt, { kind: kept.kind === "refused" ? "forbidden" : "network" });
}

function hold(attempt: PaymentAttempt, refusal: PaymentFailure): SentReport {
  const { keep, reducerKind, failure } = offlineGateNetworkFailure(attempt, refusal);
  return { status: "failed", kept: keep, kind: reducerKind, failure };
}
