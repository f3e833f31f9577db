/*
 * Makes up supplier bills and payouts and stores them straight as records, without going through
 * the procedures of supplier finance. supplierBook closes over one seed and hands back functions
 * that share its records and random source. payRegularBills walks month by month from a given day
 * up to today and calls them in the order bill, transfer, pay, because a payout needs the bill it
 * settles. It can run again from a later day: bills of earlier runs are then looked up and not
 * made twice.
 */
import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { SupplierFinanceCategory } from "@/contracts/suppliers/supplier-lists";
import type { SampleStaff, Seed } from "@/server/calls/gym-seed";
import { instantOn } from "@/server/calls/sample-times";
import type { Branch } from "@/server/records/gyms";
import {
  type Supplier,
  type SupplierBill,
  type SupplierPayout,
  supplierBills,
  supplierPayouts,
  suppliers,
  type VerifiedMoney,
} from "@/server/records/suppliers";
import { addDays, type BusinessDate, businessDateAt, dayOfLaterMonth } from "@/server/store/business-dates";

/** Where suppliers' money is made up, and who records it. */
type SupplierSeed = Seed & {
  staff: Pick<SampleStaff, "owner" | "admin">;
  branches: { main: Branch; second: Branch };
};

type NewBill = {
  supplier: string;
  category: SupplierFinanceCategory;
  /** Null while the bill is awaited. */
  rupees: number | null;
  on: BusinessDate;
  second?: boolean;
  description?: string | null;
};

/** Records bills and payouts on days of the past, as the gym's office does. */
export function supplierBook({ records, random, gym, staff, branches }: SupplierSeed) {
  const currency = gym.currency as CurrencyCode;
  const at = (date: BusinessDate, hour: number) => instantOn(date, hour * 60, gym.timezone);
  // The name is the key: its first use creates the supplier and later ones find it again, so the
  // spelling must match exactly.
  const supplierNamed = (name: string): Supplier =>
    records.all(suppliers).find((supplier) => supplier.name === name) ?? records.put(suppliers, { id: random.id(), name, createdAt: gym.createdAt });

  return {
    at,

    // Takes whole rupees and stores minor units, so 13_800 becomes 1_380_000. Null gives an
    // awaited bill with neither amount nor reference; 0 would still count as billed.
    bill: ({ supplier, category, rupees, on, second = false, description = null }: NewBill): SupplierBill =>
      records.put(supplierBills, {
        id: random.id(),
        supplierId: supplierNamed(supplier).id,
        branchId: second ? branches.second.id : branches.main.id,
        category,
        currency,
        knowledge: rupees === null ? "awaiting_bill" : "billed",
        effectiveAmountMinor: rupees === null ? null : rupees * 100,
        cancelled: false,
        reference: rupees === null ? null : `B-${random.between(1_000, 9_999)}`,
        description,
        dueOn: addDays(on, 14),
        recordedByAssignmentId: staff.admin.id,
        createdAt: at(on, 9),
      }),

    // Expects minor units already, unlike bill, so the amount of a stored bill can be handed on as
    // it is.
    transfer: (amountMinor: number, on: BusinessDate): VerifiedMoney => ({
      amountMinor,
      currency,
      method: "bank_transfer",
      actualMoneyAt: at(on, 10),
      evidenceKind: "bank_record",
      evidenceReference: "Bank statement line",
      accountReference: "Current account ending 4417",
      externalReference: `NE${random.between(10_000_000, 99_999_999)}`,
      cashMovementId: null,
      recordedAt: at(on, 10),
    }),

    /** Pays a bill, or an advance to the supplier of that name. */
    pay: (to: SupplierBill | string, money: VerifiedMoney): SupplierPayout => {
      // An advance has no bill, so it settles 0, falls to the main branch and is wholly credit. On
      // a bill of 600, a payment of 1_000 settles 600. Earlier payouts are not subtracted, so the
      // bill should have none yet.
      const paid = typeof to === "string" ? null : to;
      return records.put(supplierPayouts, {
        ...money,
        id: random.id(),
        supplierId: typeof to === "string" ? supplierNamed(to).id : to.supplierId,
        billId: paid?.id ?? null,
        branchId: paid?.branchId ?? branches.main.id,
        settledMinor: Math.min(money.amountMinor, paid?.effectiveAmountMinor ?? 0),
        verifiedByAssignmentId: staff.owner.id,
      });
    },
  };
}

/**
 * from and to bound a random amount; billedOn and paidOn are days of the month. everyMonths
 * divides the number of the calendar month, so 4 means April, August and December.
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
  const { bill, pay, transfer } = supplierBook(seed);
  // since is in, today is out: a run that starts on the day this one ended neither repeats nor
  // skips a day.
  const isNew = (date: BusinessDate) => since <= date && date < today;
  // Starts on the first of the month of since, even if that is earlier. From 20 April on, the
  // equipment bill of the 16th is old, but its payday on the 21st is still to come.
  for (let month = dayOfLaterMonth(since, 0, 1); month < today; month = dayOfLaterMonth(month, 1, 1)) {
    const number = Number(month.slice(5, 7));
    for (const { supplier, category, from, to, billedOn, paidOn, everyMonths = 1 } of REGULAR) {
      if (number % everyMonths !== 0) continue;
      const [on, payday] = [dayOfLaterMonth(month, 0, billedOn), dayOfLaterMonth(month, 0, paidOn)];
      // An older bill is found by category and day, which works because no two rows of REGULAR
      // share a category. Cleaning goes to the second branch in odd months: March there, April at
      // the main one.
      const owed = isNew(on)
        ? bill({ supplier, category, rupees: random.between(from, to), on, second: category === "cleaning" && number % 2 === 1 })
        : records.all(supplierBills).find((known) => known.category === category && businessDateAt(known.createdAt, gym.timezone) === on);
      // What somebody has cancelled or paid meanwhile is left alone.
      const isOpen = owed && !owed.cancelled && records.where(supplierPayouts, { billId: owed.id }).length === 0;
      // With today on the 8th, the electricity bill of the 4th stays unpaid until a run whose days
      // include the 11th.
      if (isOpen && owed.effectiveAmountMinor && isNew(payday)) pay(owed, transfer(owed.effectiveAmountMinor, payday));
    }
  }
}
