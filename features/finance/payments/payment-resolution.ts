/*
 * Turns what staff entered to close a payment report into either one problem sentence or a payload
 * with the rows that describe it. A first draft comes from the report's own permissions, the open
 * queue is narrowed to the reports that could be kept instead, and the preparing step trims,
 * validates and builds. Nothing here holds state or sends, so the same draft, report and
 * candidates give the same result.
 */
import type { ApiClient } from "@/api/staff-api";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import type { PaymentReport } from "./payment-report";
import { validateDuplicateResolution, validateNotPaidResolution } from "./payment-validators";

type ResolveInput = Parameters<ApiClient["membershipPayments"]["resolve"]>[0];
/**
 * The conditional type applies Omit to each member of a union separately. A plain Omit over the
 * union would keep only the keys common to its members and lose fields such as evidenceKind or
 * duplicateOfReportId. The two identity fields are left out because write in useResolution adds
 * them when it sends.
 */
type WithoutIdentity<Input> = Input extends unknown ? Omit<Input, "reportId" | "requestKey"> : never;
export type ResolutionPayload = WithoutIdentity<ResolveInput>;

export const VERIFIED_OUTCOMES = [
  { value: "failed", label: "Failed transfer" },
  { value: "cancelled", label: "Cancelled transfer" },
  { value: "not_sent", label: "Not sent" },
] as const;

export type ResolutionDraft = {
  outcome: ResolutionPayload["outcome"];
  reason: string;
  evidenceKind: (typeof VERIFIED_OUTCOMES)[number]["value"];
  citation: string;
  keptReportId: string | null;
};

/**
 * Falls back to duplicate whenever not-paid is not allowed, without looking at canLinkDuplicate;
 * that permission is checked later by validateDuplicateResolution.
 */
export function startResolution({ canResolveNotPaid }: Pick<PaymentReport, "canResolveNotPaid">): ResolutionDraft {
  return { outcome: canResolveNotPaid ? "not_paid" : "duplicate", reason: "", evidenceKind: "failed", citation: "", keptReportId: null };
}

/** Open reports that may tell of the same money. */
export function duplicateCandidates(report: PaymentReport, queue: readonly PaymentReport[]): readonly PaymentReport[] {
  // A report cannot be its own duplicate, so its id is excluded first. The amount is not compared:
  // two reports of ₹500 and ₹450 by the same member, branch, currency and method are still
  // candidates for each other.
  return queue.filter(
    (other) =>
      other.id !== report.id &&
      (["memberId", "receivingBranchId", "currency", "method"] as const).every((field) => other[field] === report[field]) &&
      (other.status === "pending" || other.status === "partially_confirmed"),
  );
}

export function prepareResolution(draft: ResolutionDraft, report: PaymentReport, candidates: readonly PaymentReport[]): PreparedWrite<ResolutionPayload> {
  const { outcome, evidenceKind, citation, keptReportId } = draft;
  const { assignmentId } = report;
  const reason = draft.reason.trim();
  const reported = { label: "Report", value: report.acknowledgementReference };
  if (outcome === "not_paid") {
    // The reason arrives trimmed but the citation as typed; it is trimmed only after it has
    // passed.
    const problem = validateNotPaidResolution({ canResolve: report.canResolveNotPaid, reason, evidenceKind, citation });
    if (problem !== null) return { problem };
    const evidenceReference = citation.trim();
    // The payload keeps the stored value while the row is made readable: not_sent is sent as it is
    // and shown as "Not paid: not sent".
    return {
      payload: { assignmentId, outcome, reason, evidenceKind, evidenceReference },
      rows: [
        reported,
        { label: "Outcome", value: `Not paid: ${evidenceKind.replaceAll("_", " ")}` },
        { label: "Reason", value: reason },
        { label: "Independent citation", value: evidenceReference },
      ],
    };
  }
  const problem = validateDuplicateResolution({
    canLink: report.canLinkDuplicate,
    reason,
    targetId: keptReportId,
    candidateIds: candidates.map(({ id }) => id),
  });
  // Looking the report up again gives its acknowledgement reference for the rows and narrows the
  // nullable id to a real report for the payload.
  const kept = candidates.find(({ id }) => id === keptReportId);
  if (problem !== null || !kept) return { problem: problem ?? "" };
  return {
    payload: { assignmentId, outcome, reason, duplicateOfReportId: kept.id },
    rows: [
      reported,
      { label: "Outcome", value: "Duplicate" },
      { label: "Reason", value: reason },
      { label: "Kept report", value: kept.acknowledgementReference },
    ],
  };
}
