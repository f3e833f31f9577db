import { use, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { type FailureKind, readFailure } from "@/api/read-failure";
import { newRequestKey } from "@/api/request-key";
import { whenRead } from "@/api/saves";
import type { LocalPeriod } from "@/data/local/readers";
import { useSave } from "@/data/saves/use-save";
import { OpenRecord } from "@/features/members/record/open-record";
import { useInFront } from "@/platform/page/in-front";
import {
  canIncludeEndedReason,
  clearFrozenInvoiceIssueIntent,
  firstInvoiceKey,
  freezeInvoiceIssueIntent,
  type InvoiceIssueRequest,
  invoiceIssueIntentId,
  isDefinitiveEndedPeriodRejection,
  readFrozenInvoiceIssueIntent,
  resolveInvoiceIssueIntent,
} from "./invoice-issue-intents";
import { activeInvoiceCopy, invoicesOfPeriod, isIssueSettled, isReplaceable, issuedCopy, issueFailedCopy } from "./period-invoices";
import { useInvoiceStatus } from "./use-invoice-status";
import type { MemberInvoices } from "./use-member-invoices";

type PeriodInvoicingInput = {
  accountId: string;
  businessId: string;
  isOwner: boolean;
  isArchived: boolean;
  homeBranchId: string | null;
  known: MemberInvoices;
};

/**
 * What became of a period's invoice, as far as anybody knows:
 * - there: the text tells of it, until somebody voids it
 * - missing: there is none, and the text may say what it needs first
 * - unknown: the next good list tells, and takes the place of the text
 */
type Notice = {
  periodId: string;
  text: string;
  invoice: "there" | "missing" | "unknown";
  /** The member's when the invoice was asked for: a refusal may have been for the lack of one. */
  homeBranchId?: string | null;
};

type IssueEnd = Notice & { kind?: FailureKind };

/** The voided invoice whose replacement staff are looking at. */
type Review = { periodId: string; invoiceId: string; isConfirmed: boolean };

/**
 * Issues invoices for periods, each once: the request is frozen before it is sent, and goes out again unchanged until its
 * outcome is known. After each attempt nothing can be issued before the list has been read anew.
 */
export function usePeriodInvoicing({ accountId, businessId, isOwner, isArchived, homeBranchId, known }: PeriodInvoicingInput) {
  const register = useInvoiceStatus({ businessId, isOwner, known });
  const { memberName } = use(OpenRecord);
  const { busy: isIssuing, save } = useSave({ title: "Issue invoice", about: memberName });
  const [issuingPeriodId, setIssuingPeriodId] = useState<string | null>(null);
  const [notice, setNotice] = useState<Notice | null>(null);
  const [review, setReview] = useState<Review | null>(null);
  const [reason, setReason] = useState<{ periodId: string; draft: string } | null>(null);
  const [reasonSheet, setReasonSheet] = useState<string | null>(null);
  const [pendingReasonPeriodId, setPendingReasonPeriodId] = useState<string | null>(null);

  const isBlocked = register.status === "access-denied" || register.invoices === null;
  const isDisabled = isBlocked || register.status !== "ready" || register.isStale || isIssuing;
  const reasonOf = (periodId: string) => (reason?.periodId === periodId ? reason.draft : "");

  const reviewed = review && invoicesOfPeriod(register.invoices, review.periodId)[0];
  if (review && reviewed && !isIssuing && !(reviewed.id === review.invoiceId && isReplaceable(reviewed))) {
    // A colleague was quicker: the sheet has nothing left to offer.
    setReview(null);
    setNotice({ periodId: review.periodId, text: activeInvoiceCopy, invoice: "there" });
  }

  // Elsewhere staff may do what a refusal asks for.
  useInFront(() => () => setNotice((held) => (held?.invoice === "missing" ? null : held)));

  const startReason = (periodId: string) => {
    // One draft at a time: that of another period goes.
    setReason({ periodId, draft: reasonOf(periodId) });
    setReasonSheet(periodId);
  };

  const issue = ({ id: periodId, status }: LocalPeriod, replacesInvoiceId?: string) => {
    if (!isOwner || isArchived || isDisabled) return;
    const newest = invoicesOfPeriod(register.invoices, periodId)[0];
    const isReviewed = review?.isConfirmed && review.periodId === periodId && review.invoiceId === replacesInvoiceId;
    if (replacesInvoiceId ? !isReviewed || newest?.id !== replacesInvoiceId || !isReplaceable(newest) : newest) return;

    const intentId = invoiceIssueIntentId(`${accountId}:${businessId}`, periodId, replacesInvoiceId);
    const request = resolveInvoiceIssueIntent({
      frozen: readFrozenInvoiceIssueIntent(intentId),
      membershipPeriodId: periodId,
      requestKey: replacesInvoiceId ? newRequestKey("membership-invoice-replacement") : firstInvoiceKey(periodId),
      replacesInvoiceId,
      canAddEndedReason: canIncludeEndedReason({ periodStatus: status, pendingReasonPeriodId, membershipPeriodId: periodId }),
      reasonScope: reason?.periodId ?? null,
      reason: reasonOf(periodId),
    });
    if (!request) return;
    save(async () => {
      if (pendingReasonPeriodId === periodId) setPendingReasonPeriodId(null);
      freezeInvoiceIssueIntent(intentId, request);
      setIssuingPeriodId(periodId);
      register.markStale();
      setNotice(null);
      const { kind, ...end } = await send(request, intentId);
      setNotice({ ...end, homeBranchId });
      setIssuingPeriodId(null);
      return kind && end.invoice !== "there" ? { message: end.text, kind } : null;
    });
  };

  /** Gives what to say of the outcome. */
  const send = async (request: InvoiceIssueRequest, intentId: string): Promise<IssueEnd> => {
    const { membershipPeriodId: periodId, replacesInvoiceId } = request;
    try {
      const { invoice, replayed } = await gymApi(businessId).membershipInvoices.issue(request);
      setReview(null);
      clearFrozenInvoiceIssueIntent(intentId);
      const isRefreshed = (await register.refresh(periodId)) !== null;
      // A record that was read before the invoice would bring the button back for a moment.
      await whenRead();
      const isReplacement = replacesInvoiceId !== undefined;
      const text = issuedCopy({ reference: invoice.invoiceReference, replayed, isReplacement, isRefreshed });
      return { periodId, text, invoice: isRefreshed ? "there" : "unknown" };
    } catch (error) {
      if (isDefinitiveEndedPeriodRejection(error)) {
        clearFrozenInvoiceIssueIntent(intentId);
        setPendingReasonPeriodId(periodId);
        setReason({ periodId, draft: "" });
        setReasonSheet(periodId);
      }
      const refreshed = await register.refresh(periodId);
      const isThere = refreshed !== null && isIssueSettled(refreshed.newest, replacesInvoiceId);
      if (isThere) clearFrozenInvoiceIssueIntent(intentId);
      const known = refreshed === null ? "unknown" : isThere ? "there" : "missing";
      return { periodId, text: issueFailedCopy(error, refreshed), invoice: known, kind: readFailure(error).kind };
    }
  };

  const isOver = ({ periodId, invoice, homeBranchId: before }: Notice) => {
    if (invoice === "unknown") return !register.isStale;
    if (invoice === "missing") return before !== homeBranchId;
    return invoicesOfPeriod(register.invoices, periodId)[0]?.status === "voided";
  };

  return {
    register,
    isBlocked,
    isDisabled,
    isIssuing,
    issuingPeriodId,
    notice: register.status === "access-denied" || (notice && isOver(notice)) ? null : notice,
    issue,
    review,
    startReview: (periodId: string, invoiceId: string) => {
      setNotice(null);
      setReview({ periodId, invoiceId, isConfirmed: false });
    },
    toggleConfirmed: () => setReview((current) => current && { ...current, isConfirmed: !current.isConfirmed }),
    endReview: () => setReview(null),
    reasonOf,
    reasonSheet,
    startReason,
    changeReason: (periodId: string, draft: string) => setReason({ periodId, draft }),
    closeReason: () => setReasonSheet(null),
  };
}

export type PeriodInvoicing = ReturnType<typeof usePeriodInvoicing>;
