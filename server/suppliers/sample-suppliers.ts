import type { CurrencyCode } from "@/contracts/fields/currency-codes";
import type { SupplierFinanceCategory } from "@/contracts/suppliers/supplier-lists";
import type { SampleGymSeed } from "@/server/calls/gym-seed";
import { SeededRandom } from "@/server/calls/seeded-random";
import { recordEntry } from "@/server/cash/sample-drawer-steps";
import { openCashSessions } from "@/server/records/cash";
import {
  claimReimbursements,
  type ExpenseClaim,
  expenseClaims,
  supplierBillAdjustments,
  supplierBillAmounts,
  supplierBillDisputes,
  supplierBills,
  supplierCreditApplications,
  supplierCreditReturns,
  supplierWriteOffs,
  type VerifiedMoney,
} from "@/server/records/suppliers";
import { addDays, dayOfLaterMonth } from "@/server/store/business-dates";
import { payRegularBills, supplierBook } from "./sample-supplier-steps";

/** A year of bills and payouts, and one of each kind that asks for something or was changed. */
export function seedSuppliers(seed: SampleGymSeed): void {
  const { records, random, gym, staff, branches, today, now } = seed;
  const currency = gym.currency as CurrencyCode;
  const daysAgo = (days: number) => addDays(today, -days);
  const { at, bill, transfer, pay } = supplierBook(seed);
  payRegularBills(seed, dayOfLaterMonth(today, -11, 1));

  const advance = pay("Steelform Fitness", transfer(5_000_000, daysAgo(24)));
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
  records.put(supplierCreditReturns, {
    ...transfer(800_000, daysAgo(12)),
    id: random.id(),
    sourcePayoutId: advance.id,
    supplierId: advance.supplierId,
    branchId: advance.branchId,
    verifiedByAssignmentId: staff.owner.id,
  });
  const overpaid = pay("Harbour Prints", transfer(120_000, daysAgo(60)));
  records.put(supplierWriteOffs, {
    id: random.id(),
    sourcePayoutId: overpaid.id,
    amountMinor: 120_000,
    reason: "The printer has closed and does not answer.",
    approvedByAssignmentId: staff.owner.id,
    recordedAt: at(daysAgo(15), 12),
  });
  bill({ supplier: "Malabar Power Supply", category: "electricity", rupees: null, on: daysAgo(6), description: "Second meter", second: true });
  const meter = bill({ supplier: "Malabar Power Supply", category: "electricity", rupees: null, on: daysAgo(37), description: "Second meter", second: true });
  records.put(supplierBillAmounts, {
    id: random.id(),
    billId: meter.id,
    amountMinor: 314_000,
    currency,
    evidenceReference: "Bill by post",
    reason: null,
    enteredByAssignmentId: staff.admin.id,
    recordedAt: at(daysAgo(27), 11),
  });
  pay(records.put(supplierBills, { ...meter, effectiveAmountMinor: 314_000 }), transfer(314_000, daysAgo(22)));

  const cables = bill({ supplier: "Steelform Fitness", category: "equipment", rupees: 27_000, on: daysAgo(30), description: "Cable attachments" });
  records.put(supplierBillAdjustments, {
    id: random.id(),
    billId: cables.id,
    outcome: "reduction",
    previousAmountMinor: 2_700_000,
    revisedAmountMinor: 2_430_000,
    reason: "One set was missing from the delivery.",
    agreementReference: "E-mail of the supplier",
    approvedByAssignmentId: staff.owner.id,
    recordedAt: at(daysAgo(28), 12),
  });
  pay(records.put(supplierBills, { ...cables, effectiveAmountMinor: 2_430_000 }), transfer(2_430_000, daysAgo(25)));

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

  // Ids of their own, so that those of the other records stay as they are.
  const own = new SeededRandom(6_103);
  const added = supplierBook({ ...seed, random: own });
  added.bill({ supplier: "Coastal Repairs", category: "maintenance", rupees: 4_200, on: daysAgo(8), description: "New hinge for the main door" });
  const doubled = added.bill({ supplier: "Harbour Prints", category: "other", rupees: 1_900, on: daysAgo(11), description: "Flyers, billed twice" });
  records.put(supplierBillAdjustments, {
    id: own.id(),
    billId: doubled.id,
    outcome: "cancellation",
    previousAmountMinor: 190_000,
    revisedAmountMinor: null,
    reason: "The same flyers stood on the bill before.",
    agreementReference: "Call with the printer",
    approvedByAssignmentId: staff.owner.id,
    recordedAt: at(daysAgo(10), 12),
  });
  records.put(supplierBills, { ...doubled, effectiveAmountMinor: 0, cancelled: true });

  const [drawer] = openCashSessions(records, branches.main.id);
  if (drawer) {
    const prints = bill({ supplier: "Harbour Prints", category: "other", rupees: 640, on: daysAgo(3), description: "Timetable posters" });
    const recordedAt = new Date(Math.min(Date.parse(drawer.openedAt) + 9_000_000, Date.parse(now))).toISOString();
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
  reimburse(claim(staff.trainer, "equipment", 2_400, 40, "Resistance bands"), transfer(240_000, daysAgo(33)));
  reimburse(claim(staff.admin, "maintenance", 3_600, 21, "Locksmith for the changing room"), transfer(200_000, daysAgo(14)));
  claim(staff.reception, "cleaning", 480, 5, "Hand soap, bought on the way to work");
}
