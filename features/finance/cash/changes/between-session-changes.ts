/*
 * Holds the rules for a between-session change: which closed sessions it may follow, whether the
 * entries are complete, and what is sent and shown for them. The candidates give the prior
 * session, and checkChange takes it with the entries, validates them and returns either a problem
 * or a payload with its rows. Nothing here keeps state or calls the server.
 */
import type { CashCalls, CashSession } from "@/features/finance/cash/cash-records";
import type { PreparedWrite } from "@/features/finance/kit/attempt/attempt-form";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { formatMinorCurrency } from "@/ui/text/money-format";

type DrawerSession = Pick<CashSession, "currency" | "state"> & { branch: { id: string }; permissions: { manage: boolean } };

/**
 * A drawer is a branch and a currency together: "main:INR" and "main:USD" are two, and an open
 * session in one does not block the other.
 */
const drawerOf = ({ branch, currency }: DrawerSession) => `${branch.id}:${currency}`;

/** The closed sessions that a change may follow: for each drawer without an open one, the newest that the caller may manage. */
export function betweenSessionChangeCandidates<Session extends DrawerSession>(newestFirst: readonly Session[]): Session[] {
  // Open sessions take their drawers before any closed one is looked at, whatever their place in
  // the list and even if the caller may not manage them.
  const taken = new Set(newestFirst.filter(({ state }) => state === "open").map(drawerOf));
  // The filter fills the set as it goes, so it depends on the order: with the oldest first, it
  // would offer the oldest session of each drawer.
  return newestFirst.filter((session) => {
    // A session that the caller may not manage is skipped without taking its drawer, so an older
    // one that they may manage can still be offered.
    if (!session.permissions.manage || taken.has(drawerOf(session))) return false;
    taken.add(drawerOf(session));
    return true;
  });
}

type BetweenSessionChange = { amountText: string; sourceOrDestination: string; purpose: string; currency?: string };

export function validateBetweenSessionChange({
  amountText,
  sourceOrDestination,
  purpose,
  currency,
}: BetweenSessionChange): { amountMinor: number; problem?: never } | { problem: string } {
  const amountMinor = parseRupeesToMinor(amountText, currency);
  // Zero ends up here as well as text that is no amount.
  if (amountMinor === null) return { problem: "Enter the amount in rupees." };
  // Texts of blanks alone count as missing.
  if (!sourceOrDestination.trim() || !purpose.trim()) return { problem: "Enter the source or destination and a purpose." };
  return { amountMinor };
}

export type ChangeEntries = {
  /** The closed session that the change follows: the record itself, which outlives its place among the candidates. */
  prior: CashSession | null;
  direction: "addition" | "removal";
  /**
   * Stays text while it is typed; it becomes a number only in the check, since its minor units
   * depend on the currency of the prior session.
   */
  amountText: string;
  sourceOrDestination: string;
  purpose: string;
  /** Empty for whoever records the change. */
  handlerAssignmentId: string;
};

/**
 * The request key is no part of the entries; whoever sends the payload has to add it.
 */
export type NewChange = Omit<Parameters<CashCalls["changeRecord"]>[0], "requestKey">;

/**
 * checkChange words its Direction row with the same two labels, so a change here has to be made
 * there too.
 */
export const CHANGE_DIRECTIONS = [
  { value: "addition", label: "Cash added" },
  { value: "removal", label: "Cash removed" },
] as const;

/**
 * The session comes as an argument of its own because the one in the entries may be null. Branch,
 * currency and prior id are all taken from it, so they cannot contradict each other.
 */
export function checkChange(entries: ChangeEntries, { id, branch, currency }: CashSession): PreparedWrite<NewChange> {
  const checked = validateBetweenSessionChange({ ...entries, currency });
  // Handing back the problem here also tells the compiler that amountMinor is a number below.
  if (checked.problem !== undefined) return checked;
  const { direction, handlerAssignmentId } = entries;
  const { amountMinor } = checked;
  // Trimmed once for both uses, so the rows show exactly the text that is sent. The check has made
  // sure that something is left.
  const sourceOrDestination = entries.sourceOrDestination.trim();
  const purpose = entries.purpose.trim();
  return {
    payload: {
      branchId: branch.id,
      currency,
      direction,
      amountMinor,
      sourceOrDestination,
      purpose,
      handlerAssignmentId: handlerAssignmentId || null,
      priorSessionId: id,
    },
    rows: [
      { label: "Prior session", value: `${branch.name} · ${currency} · ${id}` },
      { label: "Direction", value: direction === "addition" ? "Cash added" : "Cash removed" },
      { label: "Amount", value: formatMinorCurrency(amountMinor, currency) },
      { label: "Source or destination", value: sourceOrDestination },
      { label: "Purpose", value: purpose },
    ],
  };
}
