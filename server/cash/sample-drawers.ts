import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { GymSeed, SampleGymSeed, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import { cashChanges, cashCounts, cashHandovers, cashMovements, depositVerifications, drawerHolder, openCashSessions } from "@/server/records/cash";
import { addDays, type BusinessDate, businessDateAt, daysBetween } from "@/server/store/business-dates";
import { depositBalance, expectedCash } from "./cash-answers";
import { type CashSeed, CLOSES, closeDrawer, EXPENSES, OPENS, openDrawer, recordEntry, verifyDeposit, weekOfDrawer } from "./sample-drawer-steps";

const WEEKS_OF_DRAWERS = 50;
const HOUR = 3_600_000;

/** "Open session" is offered to whoever may manage a session that the list shows, so no gym starts without one. */
export function seedClosedCashSession(seed: GymSeed): void {
  const { owner, firstBranch, gym, random } = seed;
  const drawer = { id: random.id(), branchId: firstBranch.id, openedBy: owner.id, openedAt: gym.createdAt, openingMinor: 0, source: "Front desk count" };
  openDrawer(seed, drawer);
  closeDrawer(seed, drawer, { amountMinor: 0, at: gym.createdAt });
}

/** The main branch counts its drawer once a week and has one open now; the second branch is between two sessions. */
export function seedCashDrawers(seed: SampleGymSeed): void {
  const { staff, branches } = seed;
  const branchId = branches.main.id;
  const openedOn = dayOfOpenDrawer(seed);
  let cashMinor = 300_000;
  for (let week = WEEKS_OF_DRAWERS; week >= 1; week--) {
    cashMinor = weekOfDrawer(seed, {
      branchId,
      openedBy: (week > 40 ? staff.owner : week % 3 === 0 ? staff.admin : staff.reception).id,
      first: addDays(openedOn, -7 * week),
      openingMinor: cashMinor,
      missingMinor: week === 9 ? 50_000 : 0,
      handedTo: week % 12 === 2 ? staff.admin.id : undefined,
    });
  }
  leaveDrawerOpen(seed, { branchId, openedOn, openingMinor: cashMinor });
  seedSecondDrawer(seed);
}

/**
 * A drawer that was not used for more than a week was closed meanwhile, others followed each week, and one is open now. One that
 * somebody counts or hands over stays as it is.
 */
export function continueCashDrawer(seed: CashSeed, branchId: string): void {
  const { records, gym, staff } = seed;
  const openedOn = dayOfOpenDrawer(seed);
  const [left, ...others] = openCashSessions(records, branchId);
  if (!left || others.length > 0 || left.currency !== gym.currency) return;
  const movements = records.where(cashMovements, { sessionId: left.id });
  const weeks = Math.floor((daysBetween(businessDateAt(movements.at(-1)?.recordedAt ?? left.openedAt, gym.timezone), openedOn) - 2) / 7);
  const isCounted = records.where(cashCounts, { sessionId: left.id }).some(({ state }) => state === "counting");
  const isHandedOver = records.where(cashHandovers, { sessionId: left.id }).some(({ status }) => status === "incomplete");
  if (weeks < 1 || isCounted || isHandedOver) return;

  const closedOn = addDays(openedOn, -7 * weeks - 1);
  for (const removal of movements.filter(({ kind, correction }) => kind === "deposit_removal" && !correction)) {
    const { outstanding } = depositBalance(records, removal);
    if (outstanding > 0) verifyDeposit(seed, removal, outstanding, instantOn(closedOn, 10 * 60, gym.timezone));
  }
  let openingMinor = Math.max(expectedCash(records, left) ?? 0, 0);
  closeDrawer(seed, { id: left.id, openedBy: drawerHolder(records, left) }, { amountMinor: openingMinor, at: instantOn(closedOn, CLOSES, gym.timezone) });
  for (let week = weeks; week >= 1; week--) {
    openingMinor = weekOfDrawer(seed, { branchId, openedBy: staff.reception.id, first: addDays(openedOn, -7 * week), openingMinor });
  }
  leaveDrawerOpen(seed, { branchId, openedOn, openingMinor });
}

/** Early in the morning the drawer of the day before is still the open one. */
function dayOfOpenDrawer({ today, now, gym }: Seed): BusinessDate {
  const isOpenToday = Date.parse(instantOn(today, OPENS, gym.timezone)) + 3 * HOUR <= Date.parse(now);
  return isOpenToday ? today : addDays(today, -1);
}

type OpenDrawer = { branchId: string; openedOn: BusinessDate; openingMinor: number };

function leaveDrawerOpen(seed: CashSeed, { branchId, openedOn, openingMinor }: OpenDrawer): void {
  const at = (minutes: number) => instantOn(openedOn, minutes, seed.gym.timezone);
  const open = { id: seed.random.id(), branchId, openedBy: seed.staff.reception.id, openedAt: at(OPENS), openingMinor, source: "Safe count" };
  openDrawer(seed, open);
  recordEntry(seed, open, { kind: "manual_inflow", amountMinor: 86_000, description: "Drinks sold at the desk", recordedAt: at(OPENS + 75) });
  const { description, counterparty } = EXPENSES[0];
  recordEntry(seed, open, { kind: "expense", amountMinor: 36_000, description, counterparty, recordedAt: at(OPENS + 100) });
  recordEntry(seed, open, { kind: "deposit_removal", amountMinor: 150_000, description: "Cash for the bank", recordedAt: at(OPENS + 140) });
}

/** A week with every kind of movement: one recorded by mistake, and a deposit of which a part came back and a part is missing. */
function seedSecondDrawer(seed: SampleGymSeed): void {
  const { records, random, staff, branches, today, gym } = seed;
  const at = (days: number, hour: number) => instantOn(addDays(today, -days), hour * 60, gym.timezone);
  // The ids of what was added later come from elsewhere, so that those of the other records stay as they are.
  const own = { ...seed, random: new SeededRandom(6_105) };
  const branchId = branches.second.id;
  const drawer = { id: random.id(), branchId, openedBy: staff.admin.id, openedAt: at(9, 6), openingMinor: 200_000, source: "Front desk count" };
  openDrawer(seed, drawer);
  recordEntry(own, drawer, { kind: "manual_inflow", amountMinor: 81_000, description: "Towels and drinks sold at the desk", recordedAt: at(8, 20) });
  const removal = recordEntry(own, drawer, { kind: "deposit_removal", amountMinor: 100_000, description: "Cash for the bank", recordedAt: at(7, 11) });
  const cleaner = { amountMinor: 54_000, description: "Floor cleaner", counterparty: "Hill Road Stores" };
  const expense = recordEntry(seed, drawer, { kind: "expense", ...cleaner, recordedAt: at(6, 10) });
  const correction = { reason: "Recorded twice", evidenceReference: null, correctedBy: staff.owner.id, correctedAt: at(6, 12) };
  recordEntry(own, drawer, { kind: "expense", ...cleaner, recordedAt: at(6, 11), correction });
  const typed = verifyDeposit(own, removal, 65_000, at(6, 13));
  const mistyped = { reason: "The bank credited 600, not 650", correctedBy: staff.owner.id, correctedAt: at(6, 14) };
  records.put(depositVerifications, { ...typed, correction: mistyped });
  verifyDeposit(own, removal, 60_000, at(6, 14));
  const back = { kind: "deposit_return", amountMinor: 20_000, description: "Worn notes that the bank refused", returnsMovementId: removal.id } as const;
  recordEntry(own, drawer, { ...back, recordedAt: at(5, 10) });
  const unused = { kind: "expense_return", amountMinor: 4_000, description: "One bottle was given back", returnsMovementId: expense.id } as const;
  recordEntry(own, drawer, { ...unused, recordedAt: at(5, 16) });
  recordEntry(own, drawer, { kind: "manual_outflow", amountMinor: 5_000, description: "Change for the drinks machine", recordedAt: at(4, 9) });
  closeDrawer(seed, drawer, { amountMinor: 146_000, at: instantOn(addDays(today, -3), CLOSES, gym.timezone) });
  records.put(cashChanges, {
    id: random.id(),
    branchId,
    currency: gym.currency as CurrencyCode,
    direction: "addition",
    amountMinor: 54_000,
    sourceOrDestination: "Owner",
    purpose: "Change for the next opening",
    handlerAssignmentId: staff.admin.id,
    recordedBy: staff.admin.id,
    recordedAt: at(2, 9),
    evidenceReference: null,
    priorSessionId: drawer.id,
  });
}
