/*
 * Turns what staff typed and chose into a payment report, or into one message per faulty field.
 * The amount and the time are parsed separately and each returns a result instead of throwing,
 * which lets the builder collect all errors before it decides. The smaller helpers settle who may
 * report, when a member search is worth sending, and what a form opened for a given member shows.
 * Everything here works from its arguments and keeps no state.
 */
import { newRequestKey } from "@/api/request-key";
import { memberSearchMaxLength } from "@/contracts/members/member-values";
import { REPORTED_PAYMENT_METHODS } from "@/contracts/payments/payment-methods";
import { businessLocalInstant } from "@/data/local/wall-clock";
import type { CashReport } from "@/data/outbox/kinds/cash-report";
import { REPORT_PENDING_CAPABILITY } from "@/data/outbox/offline-save-rights";
import { parseAmountMinor } from "@/ui/forms/payment-amount";
import { paymentMethodWords } from "@/ui/text/payment-methods";

/** The values of the form, as typed and chosen. */
export type PaymentReportDraft = {
  memberId: string;
  receivingBranchId: string;
  amountText: string;
  currency: string;
  method: string;
  reportedMoneyAtText: string;
  referenceText: string;
};

/**
 * The same type as the outbox's cash report, so a field added there has to be filled in by
 * `buildPaymentReportInput` too.
 */
export type PaymentReportInput = CashReport;

/** Reports are made in rupees, whatever the gym's currency. */
export const paymentReportCurrency = "INR";
/**
 * The number is repeated in the error text below; change both together.
 */
const referenceMaxLength = 128;

export const moneySentFormatCopy = "Enter a valid date and time as YYYY-MM-DD HH:MM, or leave it blank.";

export const paymentMethodOptions = REPORTED_PAYMENT_METHODS.map((value) => ({ value, label: paymentMethodWords[value] }));

export const paymentEndpointKindLabels: Record<string, string> = { bank_account: "Bank account", upi_merchant: "UPI merchant", card_terminal: "Card terminal" };

/**
 * Meant for a first submit. While a retry is pending, the submission reducer ignores a new key and
 * keeps the old one.
 */
export function newPaymentRequestKey(): string {
  return newRequestKey("payment");
}

type ParsedMoneyTime = { ok: true; iso: string | null } | { ok: false; error: string };

/** The time is optional, read on the gym's wall clock, and may lie in the future. */
export function parseReportedMoneyAt(text: string, timeZone: string): ParsedMoneyTime {
  const typed = text.trim();
  if (!typed) return { ok: true, iso: null };
  // Checks only the digit pattern. Without a match both parts become empty strings, and the
  // conversion throws on them just as it does on 2026-02-30, so every bad entry ends in the one
  // message below.
  const [, date, time] = typed.match(/^([0-9]{4}-[0-9]{2}-[0-9]{2})[ T]([0-9]{2}:[0-9]{2})$/) ?? [];
  try {
    return { ok: true, iso: businessLocalInstant(date ?? "", time ?? "", timeZone) };
  } catch {
    return { ok: false, error: moneySentFormatCopy };
  }
}

export type PaymentReportErrors = Partial<Record<"member" | "branch" | "amount" | "reportedMoneyAt" | "reference", string>>;

/** Finds every error at once. */
export function buildPaymentReportInput(
  draft: PaymentReportDraft,
  timeZone: string,
): { ok: true; input: PaymentReportInput } | { ok: false; errors: PaymentReportErrors } {
  // Both ids go out as they were given; trimming them below only tests for blanks.
  const { memberId, receivingBranchId, currency, method } = draft;
  const amount = parseAmountMinor(draft.amountText, currency, "the reported amount");
  const moneyAt = parseReportedMoneyAt(draft.reportedMoneyAtText, timeZone);
  const reference = draft.referenceText.trim();
  // Spreading `false` adds no key, so the object holds real errors only and its key count can
  // decide the outcome.
  const errors: PaymentReportErrors = {
    ...(!memberId.trim() && { member: "Search for and choose a member on roll." }),
    ...(!receivingBranchId.trim() && { branch: "Choose the branch that received the money." }),
    ...(!amount.ok && { amount: amount.error }),
    ...(!moneyAt.ok && { reportedMoneyAt: moneyAt.error }),
    ...(reference.length > referenceMaxLength && { reference: "The reference can be up to 128 characters." }),
  };
  // The first two checks also narrow the types, which makes `amount.minor` and `moneyAt.iso`
  // readable below.
  if (!amount.ok || !moneyAt.ok || Object.keys(errors).length > 0) return { ok: false, errors };
  const reported = { reportedMoneyAt: moneyAt.iso, reportedExternalReference: reference || null };
  return { ok: true, input: { memberId, receivingBranchId, amountMinor: amount.minor, currency, method, ...reported } };
}

type FinanceRecord = { role: string; ownerImplicit: boolean; grants: readonly { capability: string }[] };

/**
 * An owner needs no grant. For others one matching grant is enough, and its branch is not looked
 * at.
 */
export function canReportPendingPayments({ role, ownerImplicit, grants }: FinanceRecord): boolean {
  return ownerImplicit || role === "owner" || grants.some(({ capability }) => capability === REPORT_PENDING_CAPABILITY);
}

type MemberSearchPlan = { kind: "idle" } | { kind: "invalid" } | { kind: "search"; query: string };

/**
 * Length is measured after trimming, and a query of exactly the maximum length is still sent.
 */
export function planMemberSearch(text: string): MemberSearchPlan {
  const query = text.trim();
  if (!query) return { kind: "idle" };
  return query.length > memberSearchMaxLength ? { kind: "invalid" } : { kind: "search", query };
}

export function memberSearchInput(query: string): { query: string; status: "active" } {
  return { query, status: "active" };
}

export function memberHitLabel({ displayName, memberNumber }: { displayName: string; memberNumber: string }): string {
  return `${displayName} (${memberNumber})`;
}

type Preselection<Member> = { status: string; member?: Member | null };

/** For a form that opens for a given member: nothing while that member loads, and a notice above the form when it was not found. */
export function decidePreselectForm<Member>({ status, member }: Preselection<Member>): {
  showForm: boolean;
  showUnavailablePanel: boolean;
  initialMember: Member | null;
} {
  // Must come first: a member still loading is absent too and would otherwise be announced as
  // unavailable. Any other status, a failed load included, shows the form.
  if (status === "loading") return { showForm: false, showUnavailablePanel: false, initialMember: null };
  return { showForm: true, showUnavailablePanel: !member, initialMember: member ?? null };
}
