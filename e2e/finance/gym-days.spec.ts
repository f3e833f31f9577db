/*
 * Records money through the API at a moment when phone and gym are on different days, then reads
 * it on the staff screens. Both phones run the same test: the clock is moved, the records are
 * written, the clock is released, and only then do the pages open. The amounts differ, so an
 * amount alone finds its row.
 */
import { formatDayOf } from "@/ui/text/display-dates";
import { choose, panel } from "../controls";
import { callsOf } from "../gym-calls";
import { expect, test } from "../journey";
import { signInToGym } from "../members/open-member";
import { aDebtor, cashReport } from "./receivables";

/** A time at which each phone's day is another one than that of the gym, in India. */
const PHONES = [
  { timezoneId: "Pacific/Auckland", time: "12:00:00Z" },
  { timezoneId: "America/Los_Angeles", time: "20:00:00Z" },
];

// At 12:00Z it is 17:30 in India but already the next day in Auckland. At 20:00Z it is 01:30 of
// the next day in India but still midday or early afternoon in Los Angeles.
for (const { timezoneId, time } of PHONES) {
  test.describe(timezoneId, () => {
    // This changes the browser's zone and not that of the test's own process, so formatDayOf is
    // told its zone each time.
    test.use({ timezoneId });

    test("on a phone far away money has the gym's day, in every section and on the member's record", async ({ page, trial }) => {
      const threeDaysAgo = new Date(Date.now() - 3 * 86_400_000).toISOString().slice(0, 10);
      const at = `${threeDaysAgo}T${time}`;
      const day = formatDayOf(at, "Asia/Kolkata");
      // Were both days the same, the checks below would pass even with the phone's day on the
      // screen.
      expect(day).not.toBe(formatDayOf(at, timezoneId));
      const { member, invoice } = await aDebtor(trial);
      const { gymId } = await signInToGym(page, trial, "owner@tovrek.test");
      const owner = callsOf(page.request, trial, gymId);
      const save = <Answer>(procedure: string, input: object): Promise<Answer> => owner(procedure, { ...input, requestKey: crypto.randomUUID() });
      const { branchId } = invoice;
      // Everything to be dated is written between here and the call with null.
      await trial.post("clock", { now: at });
      await trial.post("capture", { amountMinor: 131_313, testMode: false });
      await owner("membershipPayments.report", cashReport(invoice, 121_212));
      const { supplier } = await save<{ supplier: { id: string } }>("supplierFinance.suppliers.create", { name: "Night Linen" });
      const billed = { category: "other", currency: "INR", knowledge: "billed", amountMinor: 151_515, reference: null, description: null, dueOn: null };
      const bill = await save<{ id: string }>("supplierFinance.bills.create", { supplierId: supplier.id, branchId, ...billed });
      // The bill starts at 151_515 and is reduced to 141_414, so its row is found below as
      // ₹1,414.14.
      const less = { outcome: "reduction", previousAmountMinor: 151_515, revisedAmountMinor: 141_414, agreementReference: "Letter" };
      await save("supplierFinance.bills.adjust", { billId: bill.id, ...less, reason: "One towel" });
      const owed = { kind: "supplier_due", party: { type: "supplier", name: "Old Linen" }, amountMinor: 1, currency: "INR" };
      const { item } = await save<{ item: { id: string } }>("openingBalances.create", { ...owed, branchId, cutoverDate: "2026-02-28", reference: "Page 31" });
      const counted = { expectedVersion: 0, action: "replace", amountMinor: 161_616, reason: "Counted" };
      await save("openingBalances.correct", { openingBalanceId: item.id, ...counted });
      await trial.post("clock", { now: null });

      await page.goto("/staff/live/finance?section=payments");
      // The amount becomes a regular expression, hence the escaped dots in the callers.
      const row = (amount: string) => page.getByRole("button", { name: new RegExp(amount) });
      const isOfDay = (text: string) => expect(page.getByText(`${text} · ${day}`)).toBeVisible();
      await expect(row("₹1,212\\.12")).toHaveAccessibleName(new RegExp(day));
      await choose(page, "Finance sections", "Razorpay");
      await expect(row("₹1,313\\.13")).toHaveAccessibleName(new RegExp(day));
      await choose(page, "Finance sections", "Suppliers");
      await row("₹1,414\\.14").click();
      await choose(page, "Action", "History");
      await isOfDay("One towel");
      await page.keyboard.press("Escape");
      await choose(page, "Finance sections", "Opening balances");
      await row("₹1,616\\.16").click();
      await isOfDay("Counted");
      await page.goto(`/staff/live/members/${member.id}?businessId=${gymId}`);
      await expect(panel(page, "Payments").getByText(`Cash · ${day}`)).toBeVisible();
    });
  });
}
