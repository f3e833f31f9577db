/*
 * Fills the sample gym with a history of cash drawers and later brings it up to date. Both
 * seedCashDrawers and continueCashDrawers work from the oldest week to the newest, feeding the
 * count that closes one week into the opening of the next, and end with a drawer left open. The
 * movements, counts and bank steps go through staff calls at made-up times, so each step must fit
 * the state the earlier ones left. The second and the newest branch get fixed stories whose
 * amounts add up by hand.
 */
import type { DaySeed, SampleGymSeed, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import type { SeededRandom } from "@/server/calls/seeded-random";
import { cashCounts, cashMovements, cashSessions, drawerHolder, openCashSessions } from "@/server/records/cash";
import { branches } from "@/server/records/gyms";
import { type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { addDays, type BusinessDate, businessDateAt, daysBetween } from "@/server/store/business-dates";
import { depositBalance, expectedCash } from "./cash-answers";
import { CLOSES, closeDrawer, OPENS, openDrawer } from "./sample-drawer-session";

/**
 * The oldest session starts 350 days before the drawer that is open now.
 */
const WEEKS_OF_DRAWERS = 50;
/** What stays in the drawer when the rest goes to the bank. */
const FLOAT_MINOR = 300_000;
/**
 * Equal to the step in which deposits are rounded, so a deposit is never smaller than the lost
 * note and the credited amount cannot fall below 0.
 */
const LOST_MINOR = 50_000;
/**
 * In milliseconds, to match Date.parse.
 */
const HOUR = 3_600_000;
/** Reports on money go back 30 days. */
const EVENTFUL_DAYS = 23;

const EXPENSES = [
  { description: "Drinking water for the dispenser", counterparty: "Periyar Water Cans", from: 240, to: 480 },
  { description: "Floor cleaner and paper towels", counterparty: "Marine Drive Stores", from: 350, to: 900 },
  { description: "Light tubes for the changing room", counterparty: "Bright Electricals", from: 280, to: 650 },
  { description: "Tea and snacks for the morning staff", counterparty: "Corner Tea Stall", from: 90, to: 260 },
  { description: "Cable for the pulley machine", counterparty: "Kochi Hardware", from: 450, to: 1400 },
] as const;

/** The main branch counts its drawer once a week and has one open now; the second branch is between two sessions. */
export function seedCashDrawers(seed: SampleGymSeed): void {
  const { staff } = seed;
  const branchId = seed.branches.main.id;
  const openedOn = dayOfOpenDrawer(seed);
  let openingMinor = 300_000;
  // Counts down so that the oldest week comes first, since each needs the closing count of the one
  // before. Week 1 opens seven days before openedOn and closes the evening before it.
  for (let week = WEEKS_OF_DRAWERS; week >= 1; week--) {
    // The owner runs the ten oldest weeks, 50 to 41, and reception the rest. The drawer is handed
    // over in weeks 50, 38, 26, 14 and 2.
    openingMinor = weekOfDrawer(seed, {
      branchId,
      by: week > 40 ? staff.owner : staff.reception,
      first: addDays(openedOn, -7 * week),
      openingMinor,
      lostNote: LOST_NOTES[week],
      handedTo: week % 12 === 2 ? staff.admin : undefined,
    });
  }
  leaveDrawerOpen(seed, { branchId, by: staff.reception, first: openedOn, openingMinor });
  keepDrawerEventful(seed);
  drawerOfNewBranch(seed);
}

type Opening = Parameters<typeof openDrawer>[1];

/** What became of a note that the bank missed, by the week. */
const LOST_NOTES: Readonly<Record<number, "asked" | "found" | "refused">> = { 9: "asked", 17: "refused", 26: "found" };

/**
 * Without lostNote the bank credits the whole deposit, and without handedTo the drawer stays with
 * its opener.
 */
type Week = Opening & { lostNote?: "asked" | "found" | "refused"; handedTo?: StaffAssignment };

/** A drawer that is opened on one day, used for a week and closed on the seventh day's evening. Gives what was counted then. */
function weekOfDrawer(seed: DaySeed, { lostNote, handedTo, ...opening }: Week): number {
  const { random, staff } = seed;
  const drawer = openDrawer(seed, opening);
  const spend = (day: number) => {
    // The bounds are taken out here so that only the description and counterparty reach the
    // movement.
    const { from, to, ...expense } = random.pick(EXPENSES);
    drawer.move(day, random.between(8, 19) * 60, { kind: "expense", amountMinor: random.between(from, to) * 100, ...expense });
  };
  spend(1);
  drawer.move(2, 20 * 60, { kind: "manual_inflow", amountMinor: random.between(28, 60) * 10_000, description: "Drinks and towels sold at the desk" });
  spend(3);
  spend(4);
  // With 438,000 expected, 138,000 is above the float, so 100,000 leaves and 338,000 stays. An
  // excess under 50,000 gives 0 and a drawer below the float gives a negative number; the check
  // below skips both.
  const amountMinor = Math.floor((drawer.expected() - FLOAT_MINOR) / 50_000) * 50_000;
  if (amountMinor > 0) {
    const { id: removalMovementId } = drawer.move(5, 11 * 60, { kind: "deposit_removal", amountMinor, description: "Weekly cash for the bank" });
    // A lost note turns a deposit of 100,000 into a credit of 50,000. For a deposit of 50,000
    // nothing is credited, so the verification is skipped and the discrepancy covers it all.
    const credited = lostNote ? amountMinor - LOST_MINOR : amountMinor;
    if (credited > 0) drawer.cash(6, 10 * 60, staff.owner).depositVerify({ removalMovementId, amountMinor: credited, ...bankCredit(random) });
    if (lostNote) loseNote(seed, { drawer, removalMovementId, outcome: lostNote });
  }
  // Comes after the deposit, so the amount that both sides count no longer includes it.
  if (handedTo) handOver(drawer, { from: opening.by, to: handedTo });
  // Now and then a few rupees are missing or too many.
  const countedMinor = drawer.expected() + (random.chance(0.2) ? random.pick([-2_000, -1_000, 1_000]) : 0);
  // A difference is not recorded as a movement. It is carried on all the same, because the next
  // week opens with the counted amount.
  drawer.close(6, countedMinor);
  return countedMinor;
}

type Drawer = ReturnType<typeof openDrawer>;

/**
 * Each call draws a new transaction number, so two credits do not share one object.
 */
function bankCredit(random: SeededRandom) {
  return {
    accountReference: "Current account ending 4417",
    bankTransactionReference: `CDM${random.between(100_000, 999_999)}`,
    evidenceKind: "citation" as const,
    evidenceReference: "Bank statement line",
  };
}

/** The bank says later that it has found the missing note, and somebody has to decide about it. */
function loseNote(
  { random, staff }: DaySeed,
  { drawer, removalMovementId, outcome }: { drawer: Drawer; removalMovementId: string; outcome: NonNullable<Week["lostNote"]> },
): void {
  const lost = { amountMinor: LOST_MINOR, reason: "The bank credited one note less than was counted." };
  // Noon on the closing day, two hours after the rest of the deposit was verified.
  const { discrepancy } = drawer.cash(6, 12 * 60, staff.owner).depositDiscrepancy({ removalMovementId, ...lost });
  const found = { kind: "verified_deposit" as const, amountMinor: LOST_MINOR, reason: "The bank found the note and credited it.", ...bankCredit(random) };
  // Day 18 lies well after this session's end, yet the call is made before the drawer is closed
  // and before the next weeks are made up. A lost note therefore belongs in week 3 or earlier in
  // the past: from week 2, day 19 would fall after the day of the open drawer.
  const { request } = drawer.cash(18, 12 * 60, staff.owner).depositDiscrepancyReclassify({ discrepancyId: discrepancy.id, ...found });
  // The decision comes a day after the request. For the outcome asked neither call below is made,
  // and the request stays undecided.
  const decision = drawer.cash(19, 10 * 60, staff.owner);
  if (outcome === "found") decision.depositDiscrepancyReclassifyApprove({ requestId: request.id });
  if (outcome === "refused") decision.depositDiscrepancyReclassifyReject({ requestId: request.id });
}

/** The drawer passes to somebody else during the session; both counted the same. */
function handOver({ sessionId, cash, expected }: Drawer, { from, to }: { from: StaffAssignment; to: StaffAssignment }): void {
  const at = (who: StaffAssignment) => cash(5, 18 * 60, who);
  const { handover } = at(from).handoverStart({ sessionId, outgoingAssignmentId: from.id, incomingAssignmentId: to.id });
  // Read once, so both sides give the same amount.
  const counted = { handoverId: handover.id, countedAmountMinor: expected() };
  // Each side acknowledges under its own name, and finalizing comes last, once both counts are in.
  at(from).handoverAcknowledge({ side: "outgoing", ...counted });
  at(to).handoverAcknowledge({ side: "incoming", ...counted });
  at(to).handoverFinalize({ handoverId: handover.id });
}

/**
 * A drawer that was not used for more than a week was closed meanwhile, others followed each week, and one is open now. One that
 * somebody counts or hands over stays as it is.
 */
export function continueCashDrawers(seed: DaySeed): void {
  for (const { id } of seed.records.where(branches, { status: "active" })) continueDrawer(seed, id);
}

function continueDrawer(seed: DaySeed, branchId: string): void {
  const { as, records, random, gym, staff } = seed;
  const openedOn = dayOfOpenDrawer(seed);
  // others catches a second open session at the branch.
  const [left, ...others] = openCashSessions(records, branchId);
  // Leaves the branch alone if nothing is open, if several sessions are, or if the currency is not
  // the gym's, which is the one new drawers are opened in.
  if (!left || others.length > 0 || left.currency !== gym.currency) return;
  const movements = records.where(cashMovements, { sessionId: left.id });
  // Counts whole weeks since the last movement, or since the opening if there was none. The 2
  // leaves room for the closing day: 9 days give 1 week and a closing one day after the last use,
  // while 20 days give 2 weeks and a closing five days after it.
  const weeks = Math.floor((daysBetween(businessDateAt(movements.at(-1)?.recordedAt ?? left.openedAt, gym.timezone), openedOn) - 2) / 7);
  // A drawer used too recently is still in use, and a running count must not be cut off by the
  // closing.
  if (weeks < 1 || records.where(cashCounts, { sessionId: left.id, state: "counting" }).length > 0) return;

  // The evening before the first made-up week, so the old session and the new one do not overlap.
  const closedOn = addDays(openedOn, -7 * weeks - 1);
  // The bank steps are dated 10:00 on the closing day, ahead of the closing count at 21:30.
  const bank = as(staff.owner, instantOn(closedOn, 10 * 60, gym.timezone)).cashSessions;
  // Removals that were corrected are passed over, as no money has to arrive for them.
  for (const removal of movements.filter(({ kind, correction }) => kind === "deposit_removal" && !correction)) {
    const { outstanding } = depositBalance(records, removal);
    // Only the outstanding part is verified, so a deposit that was partly settled is not credited
    // twice.
    if (outstanding > 0) bank.depositVerify({ removalMovementId: removal.id, amountMinor: outstanding, ...bankCredit(random) });
  }
  // An unknown or negative balance is counted as 0. Otherwise the count matches the expected
  // amount exactly.
  let openingMinor = Math.max(expectedCash(records, left) ?? 0, 0);
  // The closing is done by whoever holds the drawer, or by the owner if that assignment is not
  // found.
  const holder = records.get(staffAssignments, drawerHolder(records, left)) ?? staff.owner;
  closeDrawer(as(holder, instantOn(closedOn, CLOSES, gym.timezone)).cashSessions, { sessionId: left.id, countedAmountMinor: openingMinor });
  // These weeks have no lost notes and no handovers, so they leave nothing waiting for a decision.
  for (let week = weeks; week >= 1; week--) {
    openingMinor = weekOfDrawer(seed, { branchId, by: staff.reception, first: addDays(openedOn, -7 * week), openingMinor });
  }
  leaveDrawerOpen(seed, { branchId, by: staff.reception, first: openedOn, openingMinor });
}

/** Early in the morning the drawer of the day before is still the open one. */
function dayOfOpenDrawer({ today, now, gym }: Seed): BusinessDate {
  // Today's drawer counts from 09:00 local time, three hours after opening. The last movement of
  // leaveDrawerOpen is at 08:20, so none of its steps lies in the future. At 08:59 the answer is
  // still yesterday.
  const isOpenToday = Date.parse(instantOn(today, OPENS, gym.timezone)) + 3 * HOUR <= Date.parse(now);
  return isOpenToday ? today : addDays(today, -1);
}

function leaveDrawerOpen(seed: DaySeed, opening: Opening): void {
  const { move } = openDrawer(seed, opening);
  // The three movements are at 07:15, 07:40 and 08:20 and take 100,000 out in all, so an opening
  // of 300,000 leaves 200,000. The removal is not verified here; continueDrawer settles it if the
  // drawer is later left unused.
  move(0, OPENS + 75, { kind: "manual_inflow", amountMinor: 86_000, description: "Drinks sold at the desk" });
  const { description, counterparty } = EXPENSES[0];
  move(0, OPENS + 100, { kind: "expense", amountMinor: 36_000, description, counterparty });
  move(0, OPENS + 140, { kind: "deposit_removal", amountMinor: 150_000, description: "Cash for the bank" });
}

/**
 * The second branch is between two sessions. The last one, never long ago, saw every kind of movement: one recorded by mistake, and
 * a deposit of which a part came back and a part is missing.
 */
export function keepDrawerEventful(seed: DaySeed): void {
  const { records, random, staff, gym, today } = seed;
  const branchId = seed.branches.second.id;
  const latest = records.where(cashSessions, { branchId }).at(-1);
  // A session opened nine days ago is kept until it is 23 days old, and then a new one is made. By
  // then the old one's last step, on its day 7, is long before the new opening. A branch without
  // sessions goes straight on.
  if (latest && (latest.state === "open" || daysBetween(businessDateAt(latest.openedAt, gym.timezone), today) < EVENTFUL_DAYS)) return;
  // The balance runs 200,000, 281,000 after the sales, 181,000 after the deposit, 127,000 after
  // the cleaner, 147,000 and 151,000 after the two returns, and 146,000 after the change.
  const { sessionId, cash, move, close } = openDrawer(seed, { branchId, by: staff.owner, first: addDays(today, -9), openingMinor: 200_000 });
  move(1, 20 * 60, { kind: "manual_inflow", amountMinor: 81_000, description: "Towels and drinks sold at the desk" });
  const { id: removalMovementId } = move(2, 11 * 60, { kind: "deposit_removal", amountMinor: 100_000, description: "Cash for the bank" });
  const cleaner = { kind: "expense", amountMinor: 54_000, description: "Floor cleaner", counterparty: "Hill Road Stores" } as const;
  const expense = move(3, 10 * 60, cleaner);
  // The same expense a second time, corrected an hour later. Without the correction the balance
  // would end 54,000 lower than the closing count.
  const again = move(3, 11 * 60, cleaner);
  cash(3, 12 * 60).movementCorrect({ movementId: again.id, reason: "Recorded twice" });
  const { deposit } = cash(3, 13 * 60).depositVerify({ removalMovementId, amountMinor: 65_000, ...bankCredit(random) });
  // The first credit has to be corrected before the right one is recorded, or the two would add up
  // to 125,000 for a deposit of 100,000.
  for (const { id: verificationId } of deposit.verifications) cash(3, 14 * 60).depositCorrect({ verificationId, reason: "The bank credited 600, not 650" });
  cash(3, 15 * 60).depositVerify({ removalMovementId, amountMinor: 60_000, ...bankCredit(random) });
  const worn = { kind: "deposit_return", amountMinor: 20_000, description: "Worn notes that the bank refused" } as const;
  // Of the 100,000 removed, 60,000 was credited and 20,000 comes back here, which leaves 20,000
  // missing.
  move(4, 10 * 60, { ...worn, returnsMovementId: removalMovementId });
  // Refers to the first expense, not to the repeated one that was corrected.
  move(4, 16 * 60, { kind: "expense_return", amountMinor: 4_000, description: "One bottle was given back", returnsMovementId: expense.id });
  move(5, 9 * 60, { kind: "manual_outflow", amountMinor: 5_000, description: "Change for the drinks machine" });
  // Equals the running balance, so this session closes without a difference. It must be changed
  // along with any amount above.
  close(6, 146_000);
  // Brings the 146,000 that was counted back to 200,000, the amount this drawer opened with.
  const change = { direction: "addition", amountMinor: 54_000, sourceOrDestination: "Owner", purpose: "Change for the next opening" } as const;
  cash(7, 9 * 60).changeRecord({ branchId, currency: gym.currency, priorSessionId: sessionId, ...change });
}

/** A branch that is about to open has nobody who counts its cash in the morning, and the drawer changes hands all the time. */
function drawerOfNewBranch(seed: SampleGymSeed): void {
  const { staff, today } = seed;
  // Null means that the opening is not counted. The second drawer below replaces the opener with
  // the admin.
  const opening = { branchId: seed.branches.newest.id, by: staff.owner, openingMinor: null };
  const first = openDrawer(seed, { ...opening, first: addDays(today, -20) });
  first.move(0, 10 * 60, { kind: "manual_inflow", amountMinor: 200_000, description: "Cash for the first purchases" });
  first.move(1, 15 * 60, { kind: "expense", amountMinor: 38_000, description: "Paint rollers and tape", counterparty: "Kochi Hardware" });
  // 200,000 less 38,000, written out as a number.
  first.close(5, 162_000);

  const { sessionId, cash, move } = openDrawer(seed, { ...opening, by: staff.admin, first: addDays(today, -6) });
  // The opening has no amount, so a baseline count sets one later in the morning. This first try
  // is given up.
  const { count: left } = cash(0, 9 * 60).countStart({ sessionId, purpose: "baseline" });
  cash(0, 10 * 60).countAbandon({ countId: left.id, reason: "The painters needed the counter." });
  // A new count after the abandoned one, which finds the 162,000 that the earlier session closed
  // with.
  const { count } = cash(0, 14 * 60).countStart({ sessionId, purpose: "baseline" });
  cash(0, 14 * 60 + 10).countComplete({ countId: count.id, countedAmountMinor: 162_000 });
  // Recorded by the owner although the admin opened the drawer. It leaves 141,000, the amount that
  // the handovers below count.
  move(1, 11 * 60, { kind: "expense", amountMinor: 21_000, description: "Tea for the painters", counterparty: "Corner Tea Stall" }, staff.owner);

  const owner = (day: number, minutes: number) => cash(day, minutes, staff.owner);
  const toOwner = { sessionId, incomingAssignmentId: staff.owner.id };
  // Cancelled an hour later, before the next handover is started.
  const { handover: cancelled } = cash(2, 12 * 60).handoverStart({ ...toOwner, outgoingAssignmentId: staff.admin.id });
  cash(2, 13 * 60).handoverCancel({ handoverId: cancelled.id, reason: "Meera was needed at Marine Drive." });
  // With no outgoing side, only the incoming owner counts, and an approval with a reason takes the
  // place of finalizing.
  const { handover: takenOver } = owner(3, 9 * 60).handoverStart({ ...toOwner, outgoingAssignmentId: null });
  owner(3, 9 * 60 + 5).handoverAcknowledge({ handoverId: takenOver.id, side: "incoming", countedAmountMinor: 141_000 });
  owner(3, 9 * 60 + 6).handoverApprove({ handoverId: takenOver.id, reason: "Arjun is ill." });
  const toVisiting = { sessionId, outgoingAssignmentId: staff.owner.id, incomingAssignmentId: staff.visiting.id };
  // Dated yesterday and acknowledged by the outgoing side alone, so the handover still waits for
  // the other person and the session stays open.
  const { handover: waiting } = owner(5, 17 * 60).handoverStart(toVisiting);
  owner(5, 17 * 60 + 5).handoverAcknowledge({ handoverId: waiting.id, side: "outgoing", countedAmountMinor: 141_000 });
}
