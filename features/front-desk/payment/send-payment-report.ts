import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scope-store";
import { checkOfflineWriteAllowed, readOfflineWriteAccess } from "@/data/outbox/offline-access";
import { buildCashReportEnqueue } from "@/data/outbox/offline-writes";
import { enqueueOfflineWrite } from "@/data/outbox/outbox-db";
import { isLocalOptimisticId } from "@/data/outbox/outbox-item";
import { savedSoon } from "@/platform/network/silent-connection";
import {
  frozenPaymentReportInput,
  mapPaymentFailure,
  offlineGateNetworkFailure,
  type PaymentAttempt,
  type PaymentFailureKind,
  paymentAttemptAfterFailure,
  serverDetailFor,
} from "./payment-submission";

export type ReportAnswer = Awaited<ReturnType<ApiClient["membershipPayments"]["report"]>>;
export type PaymentFailure = { kind: PaymentFailureKind | "offline-method"; detail?: string };

/**
 * - recorded: the server has the report
 * - queued: the phone keeps it and sends it later
 * - failed: `kept` is the attempt to send again as it is, or null where the server refused it for good
 */
export type SentReport =
  | { status: "recorded"; answer: ReportAnswer }
  | { status: "queued" }
  | { status: "failed"; kept: PaymentAttempt | null; kind: PaymentFailureKind; failure: PaymentFailure };

/** One request, always of the attempt as it was first made, and what becomes of it. Never fails. */
export async function sendPaymentReport(scope: Scope, attempt: PaymentAttempt): Promise<SentReport> {
  // The server knows no such member yet and would refuse the report; the outbox sends the member first.
  if (attempt.input.method === "cash" && isLocalOptimisticId(attempt.input.memberId)) return queueOrHold(scope, attempt);
  try {
    const client = gymApi(scope.businessId);
    const input = frozenPaymentReportInput(attempt) as Parameters<typeof client.membershipPayments.report>[0];
    const answering = client.membershipPayments.report(input);
    return { status: "recorded", answer: await (attempt.input.method === "cash" ? savedSoon(answering) : answering) };
  } catch (error) {
    const kind = mapPaymentFailure(error);
    if (kind === "network") return queueOrHold(scope, attempt);
    const kept = paymentAttemptAfterFailure(attempt, kind);
    return { status: "failed", kept, kind, failure: { kind, detail: serverDetailFor(kind, error) } };
  }
}

/** A report without an answer: cash waits in the outbox under the same key, all else stays for a retry. */
async function queueOrHold(scope: Scope, attempt: PaymentAttempt): Promise<SentReport> {
  const refusal = await offlineQueueDecision(scope, attempt.input);
  if (!refusal) {
    try {
      await enqueueOfflineWrite(scope, buildCashReportEnqueue({ ...attempt.input, key: attempt.requestKey, memberDisplayName: attempt.summary.memberLabel }));
      return { status: "queued" };
    } catch {
      // Nothing was stored, so all that is known is the lost answer.
    }
  }
  const { keep, reducerKind, failure } = offlineGateNetworkFailure(attempt, refusal ?? { kind: "network" as const });
  return { status: "failed", kept: keep, kind: reducerKind, failure };
}

/** Why a report may not wait in the outbox; null when it may, also without a copy that could tell. */
async function offlineQueueDecision({ accountId, businessId }: Scope, { method, receivingBranchId }: PaymentAttempt["input"]): Promise<PaymentFailure | null> {
  if (method !== "cash") return { kind: "offline-method" };
  const check = await withScopeReader(accountId, businessId, async (store) =>
    checkOfflineWriteAllowed(await readOfflineWriteAccess(store), "cashReport", receivingBranchId),
  );
  return check && !check.ok ? { kind: "forbidden" } : null;
}
