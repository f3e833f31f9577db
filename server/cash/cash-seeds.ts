/*
 * Writes a gym's cash history straight into its records: one empty closed session for a plain gym,
 * and for the sample gym fifty closed weekly drawers, one open drawer and a second branch between
 * two sessions. A drawer is opened first, then takes its entries and last its closing count; the
 * order matters because a count stores how many movements its session has so far. The running
 * amount passes from one week's closing count to the next week's opening. Amounts are in minor
 * units, a hundredth of a rupee.
 */
import { CASH_MOVEMENT_DIRECTIONS, type CashMovementKind } from "@/contracts/cash/cash-lists";
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { GymSeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import {
  type CashCount,
  type CashMovement,
  type CashSession,
  cashChanges,
  cashCounts,
  cashHandovers,
  cashMovements,
  cashSessions,
  depositDiscrepancies,
  depositReclassifications,
  depositVerifications,
} from "@/server/records/cash";
import { addDays, startOfDay } from "@/server/store/business-dates";

const WEEKS_OF_DRAWERS = 50;
/**
 * Minutes after the start of the day, the form in which at() below takes them: 6:00 and 21:30.
 */
const OPENS = 6 * 60;
const CLOSES = 21 * 60 + 30;
const HOUR = 3_600_000;

/**
 * from and to are whole rupees, which spend() multiplies by 100. The first entry also serves as
 * the open drawer's water expense, so it has to keep its place.
 */
const EXPENSES = [
  { description: "Drinking water for the dispenser", counterparty: "Periyar Water Cans", from: 240, to: 480 },
  { description: "Floor cleaner and paper towels", counterparty: "Marine Drive Stores", from: 350, to: 900 },
  { description: "Light tubes for the changing room", counterparty: "Bright Electricals", from: 280, to: 650 },
  { description: "Tea and snacks for the morning staff", counterparty: "Corner Tea Stall", from: 90, to: 260 },
  { description: "Cable for the pulley machine", counterparty: "Kochi Hardware", from: 450, to: 1400 },
] as const;

type Drawer = { id: string; branchId: string; openedBy: string; openedAt: string; openingMinor: number; source: string };
/**
 * The four picked fields are required. The others may be given, but recordEntry() overrules some
 * of them.
 */
type Entry = Pick<CashMovement, "kind" | "amountMinor" | "description" | "recordedAt"> & Partial<CashMovement>;

/** "Open session" is offered to whoever may manage a session that the list shows, so no gym starts without one. */
export function seedClosedCashSession(seed: GymSeed): void {
  const { owner, firstBranch, gym, random } = seed;
  const drawer = { id: random.id(), branchId: firstBranch.id, openedBy: owner.id, openedAt: gym.createdAt, openingMinor: 0, source: "Front desk count" };
  openDrawer(seed, drawer);
  closeDrawer(seed, drawer, { amountMinor: 0, at: gym.createdAt });
}

/** The main branch counts its drawer once a week and has one open now; the second branch is between two sessions. */
export function seedCashDrawers(seed: SampleGymSeed): void {
  const { records, random, staff, branches, today, gym } = seed;
  // The parameter daysAgo hides the imported function of that name in here. The minutes are added
  // to the start of the day in the gym's time zone, so at(0, OPENS) is 6:00 today over there.
  const at = (daysAgo: number, minutes: number) => new Date(startOfDay(addDays(today, -daysAgo), gym.timezone) + minutes * 60_000).toISOString();
  // Early in the morning the drawer of the day before is still the open one.
  const openSince = Date.parse(at(0, OPENS)) + 3 * HOUR <= Date.parse(seed.now) ? 0 : 1;

  let cashMinor = 300_000;
  // Runs from the oldest drawer to the newest, since each opening amount is the closing count
  // before it. With openSince 0, week 2 opens 14 days ago and closes 8 days ago, and week 1 opens
  // 7 days ago, so the sessions do not overlap.
  for (let week = WEEKS_OF_DRAWERS; week >= 1; week--) {
    const first = openSince + week * 7;
    const drawer = {
      id: random.id(),
      branchId: branches.main.id,
      openedBy: (week > 40 ? staff.owner : week % 3 === 0 ? staff.admin : staff.reception).id,
      openedAt: at(first, OPENS),
      openingMinor: cashMinor,
      source: "Safe count",
    };
    openDrawer(seed, drawer);
    // Keeps the running amount in step with the stored entries. An entry written past it would put
    // the closing count off by its amount.
    const move = (entry: Entry) => {
      cashMinor += CASH_MOVEMENT_DIRECTIONS[entry.kind] === "inflow" ? entry.amountMinor : -entry.amountMinor;
      return recordEntry(seed, drawer, entry);
    };
    const spend = (daysLater: number) => {
      // from and to are taken out because the rest is spread into the stored movement.
      const { from, to, ...expense } = random.pick(EXPENSES);
      move({ kind: "expense", amountMinor: random.between(from, to) * 100, ...expense, recordedAt: at(first - daysLater, random.between(8, 19) * 60) });
    };
    spend(1);
    const sales = random.between(28, 60) * 10_000;
    move({ kind: "manual_inflow", amountMinor: sales, description: "Drinks and towels sold at the desk", recordedAt: at(first - 2, 20 * 60) });
    spend(3);
    spend(4);
    // Only whole steps of 50,000 above the 300,000 that stay in the drawer go to the bank. With
    // 605,000 in it, 305,000 is over, six steps fit and 300,000 is removed. Three dear expenses
    // can outweigh the sales, and then the lower bound of 0 means no deposit that week.
    const depositMinor = Math.max(Math.floor((cashMinor - 300_000) / 50_000) * 50_000, 0);
    if (depositMinor > 0) {
      const removal = move({ kind: "deposit_removal", amountMinor: depositMinor, description: "Weekly cash for the bank", recordedAt: at(first - 5, 11 * 60) });
      // A deposit is at least 50,000, so what is left to verify cannot fall below 0. If it is
      // exactly 0, verifyDeposit() writes nothing and the discrepancy covers the whole removal.
      const missingMinor = week === 9 ? 50_000 : 0;
      verifyDeposit(seed, removal, depositMinor - missingMinor, at(first - 6, 10 * 60));
      if (missingMinor > 0) recordDiscrepancy(seed, removal, missingMinor, at(first - 6, 12 * 60));
    }
    // Happens in weeks 50, 38, 26, 14 and 2. Divided by 3 they all leave 2, so the owner or the
    // reception opened the drawer and the admin never takes it over from the admin.
    if (week % 12 === 2) handOver(seed, drawer, { to: staff.admin.id, amountMinor: cashMinor, at: at(first - 5, 18 * 60) });
    // Now and then a few rupees are missing or too many.
    if (random.chance(0.2)) cashMinor += random.pick([-2_000, -1_000, 1_000]);
    // The difference drawn just before has no movement of its own. It appears in this closing
    // count and is carried into the next opening.
    closeDrawer(seed, drawer, { amountMinor: cashMinor, at: at(first - 6, CLOSES) });
  }

  // The latest entry below is at 8:20, and openSince means today only from 9:00 on, so none of
  // these entries lies in the future.
  const open = {
    id: random.id(),
    branchId: branches.main.id,
    openedBy: staff.reception.id,
    openedAt: at(openSince, OPENS),
    openingMinor: cashMinor,
    source: "Safe count",
  };
  openDrawer(seed, open);
  recordEntry(seed, open, { kind: "manual_inflow", amountMinor: 86_000, description: "Drinks sold at the desk", recordedAt: at(openSince, OPENS + 75) });
  const water = EXPENSES[0];
  recordEntry(seed, open, {
    kind: "expense",
    amountMinor: 36_000,
    description: water.description,
    counterparty: water.counterparty,
    recordedAt: at(openSince, OPENS + 100),
  });
  recordEntry(seed, open, { kind: "deposit_removal", amountMinor: 150_000, description: "Cash for the bank", recordedAt: at(openSince, OPENS + 140) });

  const second = {
    id: random.id(),
    branchId: branches.second.id,
    openedBy: staff.admin.id,
    openedAt: at(9, OPENS),
    openingMinor: 200_000,
    source: "Front desk count",
  };
  // 200,000 less the expense of 54,000 is the 146,000 counted at closing. The change recorded the
  // day after brings the drawer back to 200,000.
  openDrawer(seed, second);
  recordEntry(seed, second, {
    kind: "expense",
    amountMinor: 54_000,
    description: "Floor cleaner",
    counterparty: "Hill Road Stores",
    recordedAt: at(6, 10 * 60),
  });
  closeDrawer(seed, second, { amountMinor: 146_000, at: at(3, CLOSES) });
  records.put(cashChanges, {
    id: random.id(),
    branchId: branches.second.id,
    currency: gym.currency as CurrencyCode,
    direction: "addition",
    amountMinor: 54_000,
    sourceOrDestination: "Owner",
    purpose: "Change for the next opening",
    handlerAssignmentId: staff.admin.id,
    recordedBy: staff.admin.id,
    recordedAt: at(2, 9 * 60),
    evidenceReference: null,
    priorSessionId: second.id,
  });
}

function openDrawer({ records, gym }: GymSeed, { openingMinor, source, ...drawer }: Drawer): CashSession {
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
 * Puts the stored session back under its own id with the new state, so openDrawer() has to have
 * run for this drawer.
 */
function closeDrawer(seed: GymSeed, drawer: Drawer, counted: Counted): void {
  const session = seed.records.need(cashSessions, drawer.id, "branch not found");
  seed.records.put(cashSessions, { ...session, state: "closed" });
  recordCount(seed, drawer, { ...counted, purpose: "closing" });
}

/** The drawer passes to somebody else during the session; both counted the same. */
function handOver(seed: GymSeed, drawer: Drawer, { to, amountMinor, at }: Counted & { to: string }): void {
  // Both sides share one amount and one time, so the handover can be stored as complete with an
  // agreed amount right away.
  const acknowledged = { countedAmountMinor: amountMinor, reason: null, evidenceReference: null, recordedAt: at };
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

/**
 * movementsBefore is read at the moment of the call: an entry written later is not in it, even if
 * its recordedAt is earlier.
 */
function recordCount({ records, random }: GymSeed, { id, openedBy }: Drawer, { purpose, amountMinor, at }: Counted & Pick<CashCount, "purpose">): CashCount {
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
export function recordEntry({ records, gym, random }: GymSeed, drawer: { id: string; branchId: string; openedBy: string }, entry: Entry): CashMovement {
  const kind: CashMovementKind = entry.kind;
  // The three nulls stand before the entry so that it can replace them. What stands after it wins
  // over the entry, so the direction follows from the kind alone and the currency from the gym.
  return records.put(cashMovements, {
    counterparty: null,
    evidenceReference: null,
    returnsMovementId: null,
    ...entry,
    id: random.id(),
    sessionId: drawer.id,
    branchId: drawer.branchId,
    currency: gym.currency as CurrencyCode,
    direction: CASH_MOVEMENT_DIRECTIONS[kind],
    handlerAssignmentId: drawer.openedBy,
    recordedBy: drawer.openedBy,
    correction: null,
  });
}

function verifyDeposit({ records, random, owner }: GymSeed, removal: CashMovement, amountMinor: number, verifiedAt: string): void {
  if (amountMinor <= 0) return;
  records.put(depositVerifications, {
    id: random.id(),
    removalMovementId: removal.id,
    amountMinor,
    accountReference: "Current account ending 4417",
    bankTransactionReference: `CDM${random.between(100_000, 999_999)}`,
    evidenceKind: "citation",
    evidenceReference: "Bank statement line",
    creditedAt: null,
    verifiedBy: owner.id,
    verifiedAt,
    correction: null,
  });
}

/** The bank has found the missing note since, and somebody has to decide about it. */
function recordDiscrepancy({ records, random, owner, staff }: SampleGymSeed, removal: CashMovement, amountMinor: number, resolvedAt: string): void {
  const discrepancy = records.put(depositDiscrepancies, {
    id: random.id(),
    removalMovementId: removal.id,
    currency: removal.currency,
    amountMinor,
    reason: "The bank credited one note less than was counted.",
    reference: null,
    resolvedBy: owner.id,
    resolvedAt,
    reclassification: null,
  });
  // The request is still pending, which is why the discrepancy above keeps its reclassification at
  // null.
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
