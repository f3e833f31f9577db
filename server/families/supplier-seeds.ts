/*
 * Fills a sample gym with supplier bills, payouts and staff expense claims. The suppliers are
 * stored first, because bills and payouts look up their ids. Twelve months of routine bills
 * follow, then single cases: an advance partly used and partly returned, a write-off, a bill
 * without an amount, a dispute, a cash purchase and three claims. Small helpers build the rows,
 * and `transfer` supplies the same kind of money details to payouts, returns and reimbursements.
 * Amounts are given in whole rupees and stored times 100.
 */
import type { CurrencyCode } from "@/contracts/currency-codes";
import type { SupplierFinanceCategory } from "@/contracts/supplier-lists";
import { addDays, type BusinessDate, dayOfLaterMonth, startOfDay } from "../business-dates";
import { openCashSessions } from "../records/cash";
import {
  claimReimbursements,
  type ExpenseClaim,
  expenseClaims,
  type SupplierBill,
  type SupplierPayout,
  supplierBillDisputes,
  supplierBills,
  supplierCreditApplications,
  supplierCreditReturns,
  supplierPayouts,
  suppliers,
  supplierWriteOffs,
  type VerifiedMoney,
} from "../records/suppliers";
import type { SampleGymSeed } from "../seeds/gym-seed";
import { recordEntry } from "./cash-seeds";

/** What the gym pays every month, in rupees. */
const MONTHLY = [
  { supplier: "Payroll", category: "salary", from: 138_000, to: 146_000, billedOn: 1, paidOn: 3 },
  { supplier: "Malabar Power Supply", category: "electricity", from: 13_800, to: 19_500, billedOn: 4, paidOn: 11 },
  { supplier: "Sparkle Cleaning", category: "cleaning", from: 9_000, to: 9_000, billedOn: 2, paidOn: 7 },
  { supplier: "Backwater Water Supply", category: "water", from: 2_100, to: 3_200, billedOn: 5, paidOn: 12 },
  { supplier: "Timetable Screens", category: "gym_subscription", from: 2_999, to: 2_999, billedOn: 6, paidOn: 6 },
] as const;

/**
 * Suppliers without a monthly bill. They are listed here so that they get an id and their names
 * pass the type check.
 */
const OTHER_SUPPLIERS = ["Steelform Fitness", "Coastal Repairs", "Harbour Prints"] as const;

type SupplierName = (typeof MONTHLY)[number]["supplier"] | (typeof OTHER_SUPPLIERS)[number];
/**
 * A null `rupees` means that the bill itself has not come yet, and `second` puts the bill at the
 * second branch instead of the main one.
 */
type NewBill = {
  supplier: SupplierName;
  category: SupplierFinanceCategory;
  rupees: number | null;
  on: BusinessDate;
  dueOn?: BusinessDate;
  second?: boolean;
} & Pick<SupplierBill, "description">;

/** A year of bills and payouts, and one of each kind that still asks for something. */
export function seedSuppliers(seed: SampleGymSeed): void {
  const { records, random, gym, staff, branches, today, now } = seed;
  const currency = gym.currency as CurrencyCode;
  // Counts hours from the start of the day in the gym's timezone, so the stored instant falls on
  // the intended business day there.
  const at = (date: BusinessDate, hour: number) => new Date(startOfDay(date, gym.timezone) + hour * 3_600_000).toISOString();
  const daysAgo = (days: number) => addDays(today, -days);
  const supplierIds = new Map<string, string>();
  for (const name of [...MONTHLY.map(({ supplier }) => supplier), ...OTHER_SUPPLIERS]) {
    supplierIds.set(name, records.put(suppliers, { id: random.id(), name, createdAt: gym.createdAt }).id);
  }
  // The loop above stores an id for each name that `SupplierName` allows, so a lookup finds one.
  const idOf = (name: SupplierName) => supplierIds.get(name) ?? "";

  // Stores a bill and returns it, so that a payout, credit or dispute can point to it. With an
  // amount of 640 it is "billed" at 64,000 minor units; with null it is "awaiting_bill" and has
  // neither amount nor reference. Without a due date it falls due 14 days after `on`.
  const bill = ({ supplier, category, rupees, on, dueOn, second = false, description }: NewBill): SupplierBill =>
    records.put(supplierBills, {
      id: random.id(),
      supplierId: idOf(supplier),
      branchId: second ? branches.second.id : branches.main.id,
      category,
      currency,
      knowledge: rupees === null ? "awaiting_bill" : "billed",
      effectiveAmountMinor: rupees === null ? null : rupees * 100,
      cancelled: false,
      reference: rupees === null ? null : `B-${random.between(1_000, 9_999)}`,
      description,
      dueOn: dueOn ?? addDays(on, 14),
      recordedByAssignmentId: staff.admin.id,
      createdAt: at(on, 9),
    });
  // Only describes the money and stores nothing; the caller spreads it into the row that it
  // belongs to.
  const transfer = (rupees: number, on: BusinessDate): VerifiedMoney => ({
    amountMinor: rupees * 100,
    currency,
    method: "bank_transfer",
    actualMoneyAt: at(on, 10),
    evidenceKind: "bank_record",
    evidenceReference: "Bank statement line",
    accountReference: "Current account ending 4417",
    externalReference: `NE${random.between(10_000_000, 99_999_999)}`,
    cashMovementId: null,
    recordedAt: at(on, 10),
  });
  // Pays either a bill or just a supplier. Against a bill, the settled part is capped at the
  // billed amount: 9,000 rupees for a bill of 9,000 settles 900,000 minor units. Given only a
  // name, the payout has no bill, settles 0 and is booked at the main branch, which leaves the
  // whole sum as credit.
  const pay = (to: SupplierBill | SupplierName, money: VerifiedMoney): SupplierPayout => {
    const paid = typeof to === "string" ? null : to;
    return records.put(supplierPayouts, {
      ...money,
      id: random.id(),
      supplierId: typeof to === "string" ? idOf(to) : to.supplierId,
      billId: paid?.id ?? null,
      branchId: paid?.branchId ?? branches.main.id,
      settledMinor: Math.min(money.amountMinor, paid?.effectiveAmountMinor ?? 0),
      verifiedByAssignmentId: staff.owner.id,
    });
  };

  // Runs from the oldest month to the current one, where `monthsAgo` is 0.
  for (let monthsAgo = 11; monthsAgo >= 0; monthsAgo--) {
    for (const { supplier, category, from, to, billedOn, paidOn } of MONTHLY) {
      const on = dayOfLaterMonth(today, -monthsAgo, billedOn);
      const payday = dayOfLaterMonth(today, -monthsAgo, paidOn);
      const rupees = random.between(from, to);
      // Keeps the current month from holding bills of today or later. If today is the 5th,
      // payroll, cleaning and electricity are billed, while water (the 5th) and the screens (the
      // 6th) are not.
      if (on >= today) continue;
      // Cleaning alternates between the branches: odd values of `monthsAgo` go to the second one.
      const owed = bill({ supplier, category, rupees, on, description: null, second: category === "cleaning" && monthsAgo % 2 === 1 });
      // A bill whose payday has not passed stays open. On the 5th, payroll is paid (the 3rd) but
      // electricity (the 11th) is still owed.
      if (payday < today) pay(owed, transfer(rupees, payday));
    }
    // True for 11, 7 and 3 months ago, so these bills and their payouts five days later lie in the
    // past without a date check.
    if (monthsAgo % 4 === 3) {
      const on = dayOfLaterMonth(today, -monthsAgo, 16);
      const rupees = random.between(42, 95) * 1_000;
      pay(bill({ supplier: "Steelform Fitness", category: "equipment", rupees, on, description: "Dumbbells and racks" }), transfer(rupees, addDays(on, 5)));
    }
  }

  // Names no bill, so all 50,000 rupees are credit. The rows below use 30,000 for the rowing
  // machines and take 8,000 back, which leaves 12,000 open.
  const advance = pay("Steelform Fitness", transfer(50_000, daysAgo(24)));
  // Gets no payout of its own: after the 30,000 of credit, 88,000 of the 118,000 rupees are still
  // owed.
  const rower = bill({ supplier: "Steelform Fitness", category: "equipment", rupees: 118_000, on: daysAgo(18), description: "Two rowing machines" });
  const credit = { sourcePayoutId: advance.id, recordedAt: at(daysAgo(16), 11) };
  records.put(supplierCreditApplications, {
    ...credit,
    id: random.id(),
    billId: rower.id,
    amountMinor: 3_000_000,
    currency,
    appliedByAssignmentId: staff.owner.id,
  });
  // Money coming back from the supplier, so it has transfer details of its own and points to the
  // payout it reduces.
  records.put(supplierCreditReturns, {
    ...transfer(8_000, daysAgo(12)),
    id: random.id(),
    sourcePayoutId: advance.id,
    supplierId: advance.supplierId,
    branchId: advance.branchId,
    verifiedByAssignmentId: staff.owner.id,
  });
  // Also paid without a bill. The write-off of 120,000 minor units equals these 1,200 rupees, so
  // no credit is left from it.
  const overpaid = pay("Harbour Prints", transfer(1_200, daysAgo(60)));
  records.put(supplierWriteOffs, {
    id: random.id(),
    sourcePayoutId: overpaid.id,
    amountMinor: 120_000,
    reason: "The printer has closed and does not answer.",
    approvedByAssignmentId: staff.owner.id,
    recordedAt: at(daysAgo(15), 12),
  });
  // The one bill still without an amount.
  bill({ supplier: "Malabar Power Supply", category: "electricity", rupees: null, on: daysAgo(6), description: "Second meter", second: true });
  // Stays unpaid, with 6,500 of its 18,500 rupees in dispute. The null `resolution` keeps the
  // dispute open.
  const repair = bill({ supplier: "Coastal Repairs", category: "maintenance", rupees: 18_500, on: daysAgo(9), description: "Air conditioning service" });
  records.put(supplierBillDisputes, {
    id: random.id(),
    billId: repair.id,
    disputedAmountMinor: 650_000,
    currency,
    reason: "Two filters were billed, one was changed.",
    evidenceReference: null,
    recordedByAssignmentId: staff.admin.id,
    recordedAt: at(daysAgo(7), 15),
    adjustmentsBefore: 0,
    resolution: null,
  });

  const [drawer] = openCashSessions(records, branches.main.id);
  // The cash purchase needs an open drawer at the main branch to be booked in; without one, the
  // bill is left out too.
  if (drawer) {
    const prints = bill({ supplier: "Harbour Prints", category: "other", rupees: 640, on: daysAgo(3), description: "Timetable posters" });
    // Two and a half hours after the drawer opened, but not later than now. A drawer opened at
    // 08:00 gives 10:30, or 09:15 if that is the present time.
    const recordedAt = new Date(Math.min(Date.parse(drawer.openedAt) + 9_000_000, Date.parse(now))).toISOString();
    // The drawer entry comes before the payout, which needs its id as `cashMovementId`. Both carry
    // the same amount and time, so drawer and supplier records agree.
    const movement = recordEntry(seed, drawer, {
      kind: "expense",
      amountMinor: 64_000,
      description: "Timetable posters",
      counterparty: "Harbour Prints",
      recordedAt,
    });
    const evidence = { evidenceKind: null, evidenceReference: null, accountReference: null, externalReference: null };
    pay(prints, { amountMinor: 64_000, currency, method: "cash", actualMoneyAt: recordedAt, ...evidence, cashMovementId: movement.id, recordedAt });
  }

  // The claimant is also the one who records the claim, so one id fills both fields.
  const claim = (claimant: { id: string }, category: SupplierFinanceCategory, rupees: number, days: number, description: string): ExpenseClaim =>
    records.put(expenseClaims, {
      id: random.id(),
      branchId: branches.main.id,
      claimantAssignmentId: claimant.id,
      category,
      currency,
      amountMinor: rupees * 100,
      incurredOn: daysAgo(days),
      description,
      evidenceReference: "Receipt photo",
      recordedByAssignmentId: claimant.id,
      createdAt: at(daysAgo(days), 18),
    });
  const reimburse = ({ id, branchId }: ExpenseClaim, money: VerifiedMoney) =>
    records.put(claimReimbursements, { ...money, id: random.id(), claimId: id, branchId, paidByAssignmentId: staff.owner.id });
  // Repaid in full, a week after the expense.
  reimburse(claim(staff.trainer, "equipment", 2_400, 40, "Resistance bands"), transfer(2_400, daysAgo(33)));
  // Repaid in part: 1,600 of the 3,600 rupees remain owed to the admin.
  reimburse(claim(staff.admin, "maintenance", 3_600, 21, "Locksmith for the changing room"), transfer(2_000, daysAgo(14)));
  // Has no reimbursement, so the whole claim is still waiting.
  claim(staff.reception, "cleaning", 480, 5, "Hand soap, bought on the way to work");
}
