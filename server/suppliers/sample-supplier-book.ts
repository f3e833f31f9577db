/*
 * Makes up a gym's past supplier bills and payouts by calling the supplier procedures as the owner
 * or the admin, at hours of past days. `supplierBook` ties the helpers to one seed, and
 * `payRegularBills` uses them to walk month by month through a fixed table. Bills are found again
 * in the records before they are paid, so a payout can settle a bill from an earlier run. Amounts
 * are in rupees here and become minor units, a hundredth each, when a procedure is called.
 */
import type { SupplierFinanceCategory } from "@/contracts/suppliers/supplier-values";
import type { SampleStaff, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import type { Branch } from "@/server/records/gyms";
import { supplierBills, suppliers } from "@/server/records/suppliers";
import { addDays, type BusinessDate, businessDateAt, dayOfLaterMonth } from "@/server/store/business-dates";
import { billAmounts } from "./supplier-answers";

/** Where suppliers' money is made up, and who records it. */
type SupplierSeed = Seed & {
  /**
   * The admin enters the bills; the owner creates suppliers and records payouts.
   */
  staff: Pick<SampleStaff, "owner" | "admin">;
  branches: { main: Branch; second: Branch };
};

type NewBill = {
  supplier: string;
  category: SupplierFinanceCategory;
  /** Null while the bill is awaited. */
  rupees: number | null;
  /**
   * The day on which the bill is entered, at 9 o'clock; it falls due 14 days later.
   */
  on: BusinessDate;
  second?: boolean;
  description?: string | null;
};

/**
 * Whom a payout goes to. It is spread into the input of `payouts.record`, so its field names must
 * match that input; a null `billId` makes the payout an advance.
 */
type Payee = { billId: string | null; supplierId: string; branchId: string };

/** Records bills and payouts on days of the past, as the gym's office does. */
export function supplierBook({ as, records, random, gym, staff, branches }: SupplierSeed) {
  const { currency } = gym;
  // `instantOn` is given minutes of the day in the gym's own time zone: hour 9 becomes 540.
  const at = (date: BusinessDate, hour: number) => instantOn(date, hour * 60, gym.timezone);
  /** What the owner does at an hour of that day. */
  const owner = (date: BusinessDate, hour: number) => as(staff.owner, at(date, hour)).supplierFinance;

  // Looks a supplier up by its exact name and creates it only when it is missing, so the monthly
  // bills share one supplier. It is dated to the gym's creation, not to the day of its first bill.
  const supplierNamed = (name: string): string => {
    const known = records.all(suppliers).find((supplier) => supplier.name === name);
    return (known ?? as(staff.owner, gym.createdAt).supplierFinance.suppliers.create({ name }).supplier).id;
  };

  const transfer = (rupees: number, on: BusinessDate) => ({
    // What a bill still owes may be no whole number of rupees.
    amountMinor: Math.round(rupees * 100),
    currency,
    method: "bank_transfer" as const,
    actualMoneyAt: at(on, 10),
    evidenceKind: "bank_record" as const,
    evidenceReference: "Bank statement line",
    accountReference: "Current account ending 4417",
    externalReference: `NE${random.between(10_000_000, 99_999_999)}`,
    cashMovementId: null,
  });

  return {
    owner,
    transfer,

    // Null rupees give an awaited bill without amount or reference. Otherwise the amount is
    // multiplied without rounding, so pass whole rupees: 2999 becomes 299900.
    bill: ({ supplier, category, rupees, on, second = false, description = null }: NewBill): Payee & { billId: string } => {
      const supplierId = supplierNamed(supplier);
      const branchId = second ? branches.second.id : branches.main.id;
      const bill = as(staff.admin, at(on, 9)).supplierFinance.bills.create({
        supplierId,
        branchId,
        category,
        currency,
        knowledge: rupees === null ? "awaiting_bill" : "billed",
        amountMinor: rupees === null ? null : rupees * 100,
        reference: rupees === null ? null : `B-${random.between(1_000, 9_999)}`,
        description,
        dueOn: addDays(on, 14),
      });
      return { billId: bill.id, supplierId, branchId };
    },

    /** Somebody to whom an advance is paid. */
    supplier: (name: string): Payee => ({ billId: null, supplierId: supplierNamed(name), branchId: branches.main.id }),

    // Recorded at hour 10, the same instant that `transfer` gives as the time when the money
    // moved.
    pay: (to: Payee, rupees: number, on: BusinessDate) => owner(on, 10).payouts.record({ ...to, ...transfer(rupees, on) }),
  };
}

/**
 * `from` and `to` bound the random amount, and equal bounds fix the price. `billedOn` and `paidOn`
 * are days of the same month, so `paidOn` must not be the earlier one.
 */
type Regular = { supplier: string; category: SupplierFinanceCategory; from: number; to: number; billedOn: number; paidOn: number; everyMonths?: number };

/** What the gym pays again and again, in rupees. */
const REGULAR: readonly Regular[] = [
  { supplier: "Payroll", category: "salary", from: 138_000, to: 146_000, billedOn: 1, paidOn: 3 },
  { supplier: "Malabar Power Supply", category: "electricity", from: 13_800, to: 19_500, billedOn: 4, paidOn: 11 },
  { supplier: "Sparkle Cleaning", category: "cleaning", from: 9_000, to: 9_000, billedOn: 2, paidOn: 7 },
  { supplier: "Backwater Water Supply", category: "water", from: 2_100, to: 3_200, billedOn: 5, paidOn: 12 },
  { supplier: "Timetable Screens", category: "gym_subscription", from: 2_999, to: 2_999, billedOn: 6, paidOn: 6 },
  { supplier: "Steelform Fitness", category: "equipment", from: 42_000, to: 95_000, billedOn: 16, paidOn: 21, everyMonths: 4 },
];

/** The regular bills that came since a day and before today, and the payouts of those days. */
export function payRegularBills(seed: SupplierSeed, since: BusinessDate): void {
  const { records, random, gym, today } = seed;
  const { bill, pay } = supplierBook(seed);
  // `since` is included and today is not, so a next run that starts from this run's today neither
  // skips nor repeats a day.
  const isNew = (date: BusinessDate) => since <= date && date < today;
  // Starts on the first of the month that holds `since`, because a payday may be new when its bill
  // is not: with `since` on the 10th, electricity billed on the 4th is not entered again, but its
  // payout on the 11th is made.
  for (let month = dayOfLaterMonth(since, 0, 1); month < today; month = dayOfLaterMonth(month, 1, 1)) {
    const number = Number(month.slice(5, 7));
    for (const { supplier, category, from, to, billedOn, paidOn, everyMonths = 1 } of REGULAR) {
      // With `everyMonths` at 4, equipment is bought in months 4, 8 and 12.
      if (number % everyMonths !== 0) continue;
      const [on, payday] = [dayOfLaterMonth(month, 0, billedOn), dayOfLaterMonth(month, 0, paidOn)];
      // Cleaning goes to the second branch in odd months and to the main one in even months.
      if (isNew(on)) bill({ supplier, category, rupees: random.between(from, to), on, second: category === "cleaning" && number % 2 === 1 });
      if (!isNew(payday)) continue;
      // The bill is recognised by its category and the day it was created, in the gym's time zone.
      // Two regular rows of one category billed on the same day would be mixed up.
      const owed = records.all(supplierBills).find((known) => known.category === category && businessDateAt(known.createdAt, gym.timezone) === on);
      // What somebody has cancelled or paid meanwhile is left alone.
      const outstanding = owed && !owed.cancelled ? billAmounts(records, owed).outstanding : null;
      // Nothing is paid when no bill is found or nothing is owed. The division may leave a
      // fraction, which `transfer` rounds back: 1380050 becomes 13800.5 rupees and then 1380050
      // again.
      if (owed && outstanding) pay({ billId: owed.id, supplierId: owed.supplierId, branchId: owed.branchId }, outstanding / 100, payday);
    }
  }
}
