/*
 * Holds the rules of opening balances apart from any screen: how one is described in a list, how a
 * typed draft is checked, and how a saved correction is worked into the list already read. The two
 * prepare functions take a draft with facts from outside it and return either the first problem or
 * a payload with the rows for a last look. Corrections form a chain by version: `lastVersion`
 * gives the base that `prepareCorrection` sends along, and `withCorrection` moves that base
 * forward after a save.
 */
import type { ApiClient } from "@/api/staff-api";
import { DATE_PATTERN, typedName } from "@/contracts/fields/typed-texts";
import type { OpeningBalanceKind } from "@/contracts/payments/opening-balance-kinds";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import type { FoundMember } from "@/features/finance/kit/fields/use-member-finder";
import { statusLabel, statusTone } from "@/features/finance/kit/money-words";
import type { RecordRowProps } from "@/features/finance/kit/records/record-row";
import { formatDay } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";

/**
 * The types below are derived from the API client, so a change in its contract shows up here as a
 * type error.
 */
type Balances = ApiClient["openingBalances"];
export type OpeningBalances = Awaited<ReturnType<Balances["list"]>>;
export type OpeningBalance = OpeningBalances["items"][number];

/** Behind the "i" of every panel with these figures. */
export const OPENING_INFO = [
  "Balances carried in from before Tovrek, recorded from the gym’s own cutover facts.",
  "Dues and advances are never netted into one figure, and every total keeps its own currency.",
] as const;

/** In the order of the form. */
export const OPENING_KINDS: readonly { value: OpeningBalanceKind; label: string }[] = [
  { value: "member_due", label: "Member owes the gym" },
  { value: "supplier_due", label: "Gym owes a supplier" },
  { value: "member_advance", label: "Member advance" },
  { value: "supplier_advance", label: "Supplier advance" },
];

/** A kind that a newer server knows is shown by its key. */
export function kindLabel(kind: string): string {
  return OPENING_KINDS.find(({ value }) => value === kind)?.label ?? kind;
}

/**
 * Relies on the prefix of the key, so a new kind about a member has to start with "member_" or it
 * is treated as a supplier's.
 */
export function isOfMember(kind: OpeningBalanceKind): boolean {
  return kind.startsWith("member_");
}

export function describeBalance({ kind, branch, cutoverDate, corrections, effectiveAmountMinor, currency, status }: OpeningBalance): RecordRowProps {
  // Two corrections add " · 2 corrections" to the meta line; none adds nothing.
  const corrected = corrections.length > 0 ? ` · ${corrections.length} corrections` : "";
  return {
    title: kindLabel(kind),
    meta: `${branch.name} · cutover ${formatDay(cutoverDate)}${corrected}`,
    value: formatMinorCurrency(effectiveAmountMinor, currency),
    status: statusLabel(status),
    statusTone: statusTone(status),
  };
}

/** The correction that the next one is based on; the server refuses one on any other base. */
export function lastVersion({ corrections }: Pick<OpeningBalance, "corrections">): number {
  // Takes the last entry, so the list must run from the oldest to the newest correction. Without
  // corrections the base is 0.
  return corrections.at(-1)?.version ?? 0;
}

/** The next correction is based on it, long before the list is read again over a slow network. The totals follow with that. */
export function withCorrection(balances: OpeningBalances, balanceId: string, correction: OpeningBalance["corrections"][number]): OpeningBalances {
  // A void carries no amount, so the effective amount becomes 0. The balance is copied and not
  // changed in place.
  const corrected = (balance: OpeningBalance): OpeningBalance => ({
    ...balance,
    corrections: [...balance.corrections, correction],
    effectiveAmountMinor: correction.correctedAmountMinor ?? 0,
    status: correction.action === "void" ? "voided" : "active",
  });
  // The version check keeps a correction from being added twice: if the list was read again
  // meanwhile and already ends at version 3, correction 3 is left out.
  const isMissing = (balance: OpeningBalance) => balance.id === balanceId && lastVersion(balance) < correction.version;
  return { ...balances, items: balances.items.map((balance) => (isMissing(balance) ? corrected(balance) : balance)) };
}

/**
 * Texts are kept as typed; trimming and parsing wait until `prepareRecord`.
 */
export type RecordDraft = { kind: OpeningBalanceKind; branchId: string | null; supplier: string; amount: string; cutover: string; reference: string };

export const EMPTY_RECORD: RecordDraft = { kind: "member_due", branchId: null, supplier: "", amount: "", cutover: "", reference: "" };

/**
 * The request key is not part of what is prepared, so whoever sends the payload has to add it.
 */
export type RecordPayload = Omit<Parameters<Balances["create"]>[0], "requestKey">;

/**
 * What the draft itself does not hold: the member found by search, the currency, and the branch
 * name, which is for display only.
 */
type RecordFacts = { member: FoundMember | null; currency: string; branchName: string | undefined };

/**
 * Checks the draft from top to bottom and stops at the first problem, so the user is told one
 * thing at a time. The rows are made from the same parsed values as the payload, so the last look
 * shows what is sent and not what was typed.
 */
export function prepareRecord(draft: RecordDraft, { member, currency, branchName }: RecordFacts): PreparedWrite<RecordPayload> {
  const { kind, branchId } = draft;
  const [supplier, cutoverDate, reference] = [typedName(draft.supplier), draft.cutover.trim(), draft.reference.trim()];
  if (!branchId) return { problem: "Choose the branch for this balance." };
  if (isOfMember(kind) && !member) return { problem: "Search for and choose the member for this balance." };
  if (!isOfMember(kind) && !supplier) return { problem: "Enter the supplier name for this balance." };
  // The currency sets the number of decimals: "1,00,000.50" in INR gives 10000050. Null means that
  // the text is no usable amount.
  const amountMinor = parseRupeesToMinor(draft.amount, currency);
  if (amountMinor === null) return { problem: "Enter the balance amount in rupees." };
  if (!DATE_PATTERN.test(cutoverDate)) return { problem: "Enter the cutover date as YYYY-MM-DD." };
  // The length is counted after trimming, so blanks at the ends do not use up the 500 characters.
  if (!reference || reference.length > 500) return { problem: "Enter the reference, up to 500 characters." };
  // A member chosen before the kind was switched to a supplier is dropped here. For a member kind
  // it cannot be null, as the check above has already returned.
  const ofMember = isOfMember(kind) ? member : null;
  return {
    payload: {
      kind,
      branchId,
      party: ofMember ? { type: "member", memberId: ofMember.id } : { type: "supplier", name: supplier },
      amountMinor,
      currency,
      cutoverDate,
      reference,
    },
    rows: [
      { label: "Kind", value: kindLabel(kind) },
      { label: "Branch", value: branchName ?? branchId },
      { label: "Party", value: ofMember?.label ?? supplier },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      { label: "Cutover", value: formatDay(cutoverDate) },
    ],
  };
}

/**
 * The type of the draft's action comes from these values, so the choices on offer and the accepted
 * actions stay the same.
 */
export const CORRECTION_ACTIONS = [
  { value: "replace", label: "Replace amount" },
  { value: "void", label: "Void" },
] as const;

export type CorrectionDraft = { action: (typeof CORRECTION_ACTIONS)[number]["value"]; amount: string; reason: string };

export const EMPTY_CORRECTION: CorrectionDraft = { action: "replace", amount: "", reason: "" };

/**
 * The union ties the amount to the action: a replacement must have one, a void has no place for
 * it.
 */
export type CorrectionPayload = { expectedVersion: number; reason: string } & ({ action: "replace"; amountMinor: number } | { action: "void" });

/**
 * `version` is the base that the user saw. It goes out as `expectedVersion` and also appears among
 * the rows.
 */
export function prepareCorrection(draft: CorrectionDraft, { currency, version }: { currency: string; version: number }): PreparedWrite<CorrectionPayload> {
  const reason = draft.reason.trim();
  if (!reason || reason.length > 500) return { problem: "Enter the correction reason, up to 500 characters." };
  // Parsed for a void as well, but the result then counts for nothing, so a half-typed amount does
  // not block a void.
  const amountMinor = parseRupeesToMinor(draft.amount, currency);
  const replaces = draft.action === "replace";
  if (replaces && amountMinor === null) return { problem: "Enter the corrected amount in rupees." };
  const shared = { reason, expectedVersion: version };
  // From here on null means a void, since a replacement without an amount has already returned.
  // The payload and the rows both branch on this one value, so they cannot disagree about the
  // amount.
  const corrected = replaces ? amountMinor : null;
  return {
    payload: corrected === null ? { action: "void", ...shared } : { action: "replace", amountMinor: corrected, ...shared },
    rows: [
      { label: "Action", value: replaces ? "Replace amount" : "Void" },
      { label: "Base version", value: String(version) },
      ...(corrected === null ? [] : [{ label: "Corrected amount", value: formatMinorCurrency(corrected, currency) }]),
      { label: "Reason", value: reason },
    ],
  };
}
