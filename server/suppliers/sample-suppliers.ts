/*
 * Fills the sample gym with money spent on suppliers and with staff claims, dated by counting days
 * back from today. seedSuppliers lays down the regular bills first and then plays out single
 * cases, mostly through the procedures of supplier finance. Within a case the order matters: a
 * bill exists before it is adjusted, disputed or paid, and an advance before its credit is used.
 * payFromDrawer and seedClaims come last and work on the same seed.
 */
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { openCashSessions } from "@/server/records/cash";
import { addDays, dayOfLaterMonth } from "@/server/store/business-dates";
import { payRegularBills, supplierBook } from "./sample-supplier-book";

/** A year of bills and payouts, and one of each kind that asks for something or was changed. */
export function seedSuppliers(seed: SampleGymSeed): void {
  const { gym, today } = seed;
  const { currency } = gym;
  const on = (daysAgo: number) => addDays(today, -daysAgo);
  const { owner, bill, supplier, pay, transfer } = supplierBook(seed);
  // On any day of March this starts on 1 April of the year before, which makes twelve calendar
  // months with the current one.
  payRegularBills(seed, dayOfLaterMonth(today, -11, 1));

  // Paid without a bill, so the whole sum is credit; the write-off of 120_000 minor units takes
  // all 1_200 rupees of it.
  const overpaid = pay(supplier("Harbour Prints"), 1_200, on(60));
  owner(on(15), 12).credits.writeOff({
    sourcePayoutId: overpaid.payoutId,
    amountMinor: 120_000,
    reason: "The printer has closed and does not answer.",
  });

  // Both bills start without an amount. The first gets 3_140 rupees entered ten days later and is
  // then paid; the second, six days old, is still awaited.
  const meter = { supplier: "Malabar Power Supply", category: "electricity", rupees: null, description: "Second meter", second: true } as const;
  const metered = bill({ ...meter, on: on(37) });
  owner(on(27), 11).bills.enterAmount({ billId: metered.billId, amountMinor: 314_000, currency, evidenceReference: "Bill by post", reason: null });
  pay(metered, 3_140, on(22));
  bill({ ...meter, on: on(6) });

  const cables = bill({ supplier: "Steelform Fitness", category: "equipment", rupees: 27_000, on: on(30), description: "Cable attachments" });
  // previousAmountMinor has to equal the amount in effect, here 27_000 rupees, or the adjustment
  // is refused. The payment below covers just the reduced 24_300.
  owner(on(28), 12).bills.adjust({
    billId: cables.billId,
    outcome: "reduction",
    previousAmountMinor: 2_700_000,
    revisedAmountMinor: 2_430_000,
    reason: "One set was missing from the delivery.",
    agreementReference: "E-mail of the supplier",
  });
  pay(cables, 24_300, on(25));

  // Of this advance of 50_000 rupees, 30_000 go to the rowing machines and 8_000 come back, so
  // 12_000 stay as credit. The machines still owe 88_000.
  const advance = pay(supplier("Steelform Fitness"), 50_000, on(24));
  const rower = bill({ supplier: "Steelform Fitness", category: "equipment", rupees: 118_000, on: on(18), description: "Two rowing machines" });
  owner(on(16), 11).credits.apply({ sourcePayoutId: advance.payoutId, billId: rower.billId, amountMinor: 3_000_000, currency });
  owner(on(12), 10).credits.verifyReturn({
    sourcePayoutId: advance.payoutId,
    supplierId: rower.supplierId,
    branchId: advance.branchId,
    ...transfer(8_000, on(12)),
  });

  const doubled = bill({ supplier: "Harbour Prints", category: "other", rupees: 1_900, on: on(11), description: "Flyers, billed twice" });
  // A cancellation carries null as the new amount, where a reduction carries a number.
  owner(on(10), 12).bills.adjust({
    billId: doubled.billId,
    outcome: "cancellation",
    previousAmountMinor: 190_000,
    revisedAmountMinor: null,
    reason: "The same flyers stood on the bill before.",
    agreementReference: "Call with the printer",
  });
  const repair = bill({ supplier: "Coastal Repairs", category: "maintenance", rupees: 18_500, on: on(9), description: "Air conditioning service" });
  // 6_500 of 18_500 rupees are disputed and stay so, which leaves 12_000 that a reminder may ask
  // for.
  owner(on(7), 15).bills.dispute({
    billId: repair.billId,
    disputedAmountMinor: 650_000,
    currency,
    reason: "Two filters were billed, one was changed.",
    evidenceReference: null,
  });
  bill({ supplier: "Coastal Repairs", category: "maintenance", rupees: 4_200, on: on(8), description: "New hinge for the main door" });

  payFromDrawer(seed);
  seedClaims(seed);
}

function payFromDrawer(seed: SampleGymSeed): void {
  const { as, records, staff, branches, gym, today, now } = seed;
  const [drawer] = openCashSessions(records, branches.main.id);
  // Without an open drawer nothing is made, not even the bill, so no unpaid poster bill is left
  // behind.
  if (!drawer) return;
  const printed = supplierBook(seed).bill({
    supplier: "Harbour Prints",
    category: "other",
    rupees: 640,
    on: addDays(today, -3),
    description: "Timetable posters",
  });
  // Two and a half hours after the drawer opened, but no later than now: for a drawer opened an
  // hour ago it is now.
  const at = new Date(Math.min(Date.parse(drawer.openedAt) + 9_000_000, Date.parse(now))).toISOString();
  const money = { amountMinor: 64_000, currency: gym.currency };
  const expense = { kind: "expense", amountMinor: money.amountMinor, description: "Timetable posters", counterparty: "Harbour Prints" } as const;
  // The movement comes first, because the cash payout below has to name its id.
  const { movement } = as(staff.reception, at).cashSessions.movementRecord({ sessionId: drawer.id, ...expense });
  const evidence = { evidenceKind: null, evidenceReference: null, accountReference: null, externalReference: null };
  const paid = { method: "cash" as const, actualMoneyAt: at, ...evidence, cashMovementId: movement.id };
  as(staff.owner, at).supplierFinance.payouts.record({ ...printed, ...money, ...paid });
}

/** What staff paid personally: one claim is settled, one in part, and one waits. */
function seedClaims(seed: SampleGymSeed): void {
  const { as, staff, branches, gym, today, now } = seed;
  const { owner, transfer } = supplierBook(seed);
  const on = (daysAgo: number) => addDays(today, -daysAgo);
  const shared = { branchId: branches.main.id, currency: gym.currency, evidenceReference: "Receipt photo" };
  const bands = { category: "equipment", amountMinor: 240_000, incurredOn: on(40), description: "Resistance bands" } as const;
  const { claim: settled } = owner(on(40), 18).claims.create({ claimantAssignmentId: staff.trainer.id, ...shared, ...bands });
  // 2_400 rupees repay the 240_000 minor units in full. The second claim gets 2_000 of its 3_600
  // and keeps 1_600 open.
  owner(on(33), 10).claims.reimburse({ claimId: settled.id, ...transfer(2_400, on(33)) });
  const lock = { category: "maintenance", amountMinor: 360_000, incurredOn: on(21), description: "Locksmith for the changing room" } as const;
  const { claim: begun } = owner(on(21), 18).claims.create({ claimantAssignmentId: staff.admin.id, ...shared, ...lock });
  owner(on(14), 10).claims.reimburse({ claimId: begun.id, ...transfer(2_000, on(14)) });
  const soap = { category: "cleaning", amountMinor: 48_000, incurredOn: on(5), description: "Hand soap, bought on the way to work" } as const;
  as(staff.reception, now).supplierFinance.claims.create({ claimantAssignmentId: null, ...shared, ...soap });
}
