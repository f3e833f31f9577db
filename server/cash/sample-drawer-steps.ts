/*
 * Makes up a week of a cash drawer by putting finished records straight into the store, without
 * going through the staff calls. Nothing here refuses a bad amount or order, so the callers must
 * keep sums, times and references consistent. weekOfDrawer carries the running balance and passes
 * each step to the smaller writers, which fill in the fields that follow from the drawer and the
 * gym. Several of those writers are exported for use on a drawer of the caller's own.
 */
import { CASH_MOVEMENT_DIRECTIONS, type CashMovementKind } from "@/contracts/cash/cash-lists";
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { SampleStaff, Seed } from "@/server/calls/gym-seed";
import { daysAgo, instantOn } from "@/server/calls/sample-times";
import {
  type CashCount,
  type CashMovement,
  type CashSession,
  cashCounts,
  cashHandovers,
  cashMovements,
  cashSessions,
  type DepositVerification,
  depositDiscrepancies,
  depositReclassifications,
  depositVerifications,
} from "@/server/records/cash";
import { addDays, type BusinessDate } from "@/server/store/business-dates";

/** Where drawers are made up, and who works with them. */
export type CashSeed = Seed & { staff: Pick<SampleStaff, "owner" | "admin" | "reception"> };

/**
 * Minutes since midnight, local to the gym: 06:00 here and 21:30 below.
 */
export const OPENS = 6 * 60;
export const CLOSES = 21 * 60 + 30;
/** What stays in the drawer when the rest goes to the bank. */
const FLOAT_MINOR = 300_000;

/**
 * The bounds from and to are in whole units of currency; spend multiplies the drawn number by 100
 * to get minor units.
 */
export const EXPENSES = [
  { description: "Drinking water for the dispenser", counterparty: "Periyar Water Cans", from: 240, to: 480 },
  { description: "Floor cleaner and paper towels", counterparty: "Marine Drive Stores", from: 350, to: 900 },
  { description: "Light tubes for the changing room", counterparty: "Bright Electricals", from: 280, to: 650 },
  { description: "Tea and snacks for the morning staff", counterparty: "Corner Tea Stall", from: 90, to: 260 },
  { description: "Cable for the pulley machine", counterparty: "Kochi Hardware", from: 450, to: 1400 },
] as const;

export type Drawer = { id: string; branchId: string; openedBy: string; openedAt: string; openingMinor: number; source: string };
/**
 * The picked fields are required, and any other movement field may be given to replace a default
 * of recordEntry.
 */
type Entry = Pick<CashMovement, "kind" | "amountMinor" | "description" | "recordedAt"> & Partial<CashMovement>;

type Week = {
  branchId: string;
  openedBy: string;
  first: BusinessDate;
  openingMinor: number;
  /** What the bank credited less than was counted. */
  missingMinor?: number;
  /**
   * Id of the staff assignment that takes the drawer over on the sixth day. The closing count
   * still names openedBy.
   */
  handedTo?: string;
};

/** A drawer that is opened on one day, used for a week and closed on the seventh day's evening. Gives what was counted then. */
export function weekOfDrawer(seed: CashSeed, { branchId, openedBy, first, openingMinor, missingMinor = 0, handedTo }: Week): number {
  const { random, gym } = seed;
  // Days are counted from the opening, so 0 is the first day and 6 the seventh.
  const at = (daysLater: number, minutes: number) => instantOn(addDays(first, daysLater), minutes, gym.timezone);
  const drawer = { id: random.id(), branchId, openedBy, openedAt: at(0, OPENS), openingMinor, source: "Safe count" };
  // The balance that should be in the drawer. Every movement must go through move, or the deposit,
  // the handover and the closing count would rest on a wrong sum.
  let cashMinor = openingMinor;
  openDrawer(seed, drawer);
  const move = (entry: Entry) => {
    // Amounts are positive whatever the kind; the sign comes from the direction of the kind.
    cashMinor += CASH_MOVEMENT_DIRECTIONS[entry.kind] === "inflow" ? entry.amountMinor : -entry.amountMinor;
    return recordEntry(seed, drawer, entry);
  };
  const spend = (daysLater: number) => {
    // Taking from and to out leaves just the description and counterparty, so the bounds do not
    // end up in the movement.
    const { from, to, ...expense } = random.pick(EXPENSES);
    move({ kind: "expense", amountMinor: random.between(from, to) * 100, ...expense, recordedAt: at(daysLater, random.between(8, 19) * 60) });
  };
  spend(1);
  const sales = random.between(28, 60) * 10_000;
  move({ kind: "manual_inflow", amountMinor: sales, description: "Drinks and towels sold at the desk", recordedAt: at(2, 20 * 60) });
  spend(3);
  spend(4);
  // Rounds what exceeds the float down to steps of 50,000. With 572,000 in the drawer, 272,000 is
  // over, 250,000 goes to the bank and 322,000 stays. Below the float the result would be
  // negative, so it is held at 0 and no deposit is made.
  const depositMinor = Math.max(Math.floor((cashMinor - FLOAT_MINOR) / 50_000) * 50_000, 0);
  if (depositMinor > 0) {
    const removal = move({ kind: "deposit_removal", amountMinor: depositMinor, description: "Weekly cash for the bank", recordedAt: at(5, 11 * 60) });
    // With 250,000 removed and 50,000 missing, 200,000 is verified and the rest becomes a
    // discrepancy two hours later. If nothing is left to credit, no verification is written.
    if (depositMinor > missingMinor) verifyDeposit(seed, removal, depositMinor - missingMinor, at(6, 10 * 60));
    if (missingMinor > 0) recordDiscrepancy(seed, removal, missingMinor, at(6, 12 * 60));
  }
  // The deposit was taken out that morning, so cashMinor is already the lower amount that both
  // sides count.
  if (handedTo) handOver(seed, drawer, { to: handedTo, amountMinor: cashMinor, at: at(5, 18 * 60) });
  // Now and then a few rupees are missing or too many.
  if (random.chance(0.2)) cashMinor += random.pick([-2_000, -1_000, 1_000]);
  // A shift of the count is not written as a movement, so the closing count then differs from the
  // sum of the movements. The counted amount is also what the caller gets back.
  closeDrawer(seed, drawer, { amountMinor: cashMinor, at: at(6, CLOSES) });
  return cashMinor;
}

/**
 * The amount and its source move into the nested opening; the other drawer fields are stored under
 * their own names.
 */
export function openDrawer({ records, gym }: Seed, { openingMinor, source, ...drawer }: Drawer): CashSession {
  return records.put(cashSessions, {
    ...drawer,
    currency: gym.currency as CurrencyCode,
    state: "open",
    opening: { amountMinor: openingMinor, source, evidenceReference: null },
    carriedForwardFromSessionId: null,
  });
}

type Counted = { amountMinor: number; at: string };

/**
 * Needs only the id and the opener, so it also closes a session that was not made here. For an
 * unknown id no session is written, but the count still is.
 */
export function closeDrawer(seed: Seed, drawer: Pick<Drawer, "id" | "openedBy">, counted: Counted): void {
  const session = seed.records.get(cashSessions, drawer.id);
  // Puts a copy with the new state and leaves the object that was read unchanged.
  if (session) seed.records.put(cashSessions, { ...session, state: "closed" });
  recordCount(seed, drawer, { ...counted, purpose: "closing" });
}

/** The drawer passes to somebody else during the session; both counted the same. */
function handOver(seed: Seed, drawer: Drawer, { to, amountMinor, at }: Counted & { to: string }): void {
  // Shared by both events, which therefore agree in amount and time and need no reason.
  const acknowledged = { countedAmountMinor: amountMinor, reason: null, evidenceReference: null, recordedAt: at };
  // recordCount runs while this record is being built, so the count is stored before the handover
  // that refers to it.
  seed.records.put(cashHandovers, {
    id: seed.random.id(),
    sessionId: drawer.id,
    countId: recordCount(seed, drawer, { amountMinor, at, purpose: "handover" }).id,
    outgoingAssignmentId: drawer.openedBy,
    incomingAssignmentId: to,
    recordedBy: drawer.openedBy,
    createdAt: at,
    status: "complete",
    agreedAmountMinor: amountMinor,
    events: [
      { ...acknowledged, side: "outgoing", assignmentId: drawer.openedBy },
      { ...acknowledged, side: "incoming", assignmentId: to },
    ],
  });
}

function recordCount(
  { records, random }: Seed,
  { id, openedBy }: Pick<Drawer, "id" | "openedBy">,
  { purpose, amountMinor, at }: Counted & Pick<CashCount, "purpose">,
): CashCount {
  // The count starts and ends at the same moment. movementsBefore takes what is stored now and
  // does not look at times, so the movements must be recorded before the count. A week with a
  // deposit has five by the handover: three expenses, the sales and the removal.
  return records.put(cashCounts, {
    id: random.id(),
    sessionId: id,
    purpose,
    state: "completed",
    countedBy: openedBy,
    startedAt: at,
    countedAmountMinor: amountMinor,
    completedAt: at,
    abandonedAt: null,
    abandonReason: null,
    evidenceReference: null,
    resolvedBy: openedBy,
    movementsBefore: records.where(cashMovements, { sessionId: id }).length,
  });
}

/** Also for other families that pay out of the drawer. */
export function recordEntry({ records, gym, random }: Seed, drawer: { id: string; branchId: string; openedBy: string }, entry: Entry): CashMovement {
  const kind: CashMovementKind = entry.kind;
  // Order matters: the nulls before the spread are defaults that an entry may replace, while the
  // fields after it always come from the drawer, the gym and the kind. An entry therefore cannot
  // bring its own id, session or direction.
  return records.put(cashMovements, {
    counterparty: null,
    evidenceReference: null,
    returnsMovementId: null,
    correction: null,
    ...entry,
    id: random.id(),
    sessionId: drawer.id,
    branchId: drawer.branchId,
    currency: gym.currency as CurrencyCode,
    direction: CASH_MOVEMENT_DIRECTIONS[kind],
    handlerAssignmentId: drawer.openedBy,
    recordedBy: drawer.openedBy,
  });
}

/**
 * The amount is stored as given, so the caller has to keep it within what was removed.
 */
export function verifyDeposit({ records, random, staff }: CashSeed, removal: CashMovement, amountMinor: number, verifiedAt: string): DepositVerification {
  return records.put(depositVerifications, {
    id: random.id(),
    removalMovementId: removal.id,
    amountMinor,
    accountReference: "Current account ending 4417",
    bankTransactionReference: `CDM${random.between(100_000, 999_999)}`,
    evidenceKind: "citation",
    evidenceReference: "Bank statement line",
    creditedAt: null,
    verifiedBy: staff.owner.id,
    verifiedAt,
    correction: null,
  });
}

/** The bank has found the missing note since, and somebody has to decide about it. */
function recordDiscrepancy({ records, random, staff }: CashSeed, removal: CashMovement, amountMinor: number, resolvedAt: string): void {
  // Stored first, because the request below refers to its id.
  const discrepancy = records.put(depositDiscrepancies, {
    id: random.id(),
    removalMovementId: removal.id,
    currency: removal.currency,
    amountMinor,
    reason: "The bank credited one note less than was counted.",
    reference: null,
    resolvedBy: staff.owner.id,
    resolvedAt,
    reclassification: null,
  });
  // The request stays pending: the decision fields are null, and the discrepancy above keeps a
  // null reclassification.
  records.put(depositReclassifications, {
    id: random.id(),
    discrepancyId: discrepancy.id,
    removalMovementId: removal.id,
    amountMinor,
    reason: "The bank found the note and credited it.",
    reference: null,
    outcome: {
      kind: "verified_deposit",
      accountReference: "Current account ending 4417",
      bankTransactionReference: `ADJ${random.between(100_000, 999_999)}`,
      evidenceKind: "citation",
      evidenceReference: "Letter of the bank",
      creditedAt: null,
    },
    status: "pending",
    requestedBy: staff.admin.id,
    requestedAt: daysAgo(resolvedAt, -12),
    decidedBy: null,
    decidedAt: null,
  });
}
