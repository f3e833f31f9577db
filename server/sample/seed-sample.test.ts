import { accessGrants } from "@/server/records/attendance/access-grants";
import { memberPassEvents } from "@/server/records/attendance/member-passes";
import { visits } from "@/server/records/attendance/visits";
import { cashCounts, cashSessions, depositVerifications } from "@/server/records/cash";
import { branches, gyms } from "@/server/records/gyms";
import { measurementRevisions } from "@/server/records/members/body-measurements";
import { noteRevisions } from "@/server/records/members/member-notes";
import { memberPhotos } from "@/server/records/members/member-photos";
import { members } from "@/server/records/members/members";
import { membershipPeriods } from "@/server/records/members/membership-periods";
import { planRevisions } from "@/server/records/members/membership-plans";
import { invoices } from "@/server/records/payments/invoices";
import { payments, voidedPayments } from "@/server/records/payments/payments";
import { supplierBills, supplierPayouts } from "@/server/records/suppliers";
import { financeGrants, staffAssignments } from "@/server/records/team/staff";
import { Clock } from "@/server/store/clock";
import type { RecordKind, Stored } from "@/server/store/record-kind";
import { Records } from "@/server/store/records";
import { Store } from "@/server/store/store";
import { continueSampleGym } from "./continue-sample";
import { seedSample } from "./seed-sample";

function sample(memberCount: number, now = "2031-03-01T10:00:00.000Z") {
  const store = new Store(":memory:");
  const clock = new Clock();
  clock.set(now);
  seedSample({ store, clock }, memberCount);
  const [gym] = new Records(store, null).all(gyms);
  if (!gym) throw new Error("No gym was made.");
  return { store, clock, gym, records: new Records(store, gym.id) };
}

test("the same seed gives the same people, and every date makes sense with the others", () => {
  const { store, gym, records } = sample(300);
  const again = sample(300, "2031-04-17T10:00:00.000Z");
  expect(again.records.all(members).map(({ id, displayName }) => [id, displayName])).toEqual(
    records.all(members).map(({ id, displayName }) => [id, displayName]),
  );
  expect(again.gym.id).toBe(gym.id);

  const all = records.all(members);
  expect(all.map(({ memberNumber }) => memberNumber)).toEqual(all.map((_, index) => String(index + 1).padStart(4, "0")));
  expect(all.toSorted((a, b) => (a.createdAt < b.createdAt ? -1 : 1))).toEqual(all);
  const wrong = all.filter(({ id, createdAt }) => {
    const periods = records.where(membershipPeriods, { memberId: id });
    const inOrder = periods.every(({ startDate, lastValidDate }, index) => startDate <= lastValidDate && startDate > (periods[index - 1]?.lastValidDate ?? ""));
    const possible = records
      .where(visits, { memberId: id })
      .every(({ arrivedAt, checkedOutAt }) => createdAt <= arrivedAt && (checkedOutAt ?? "2031-03-01T10:00") <= "2031-03-01T10:00:01");
    return !inOrder || !possible || !/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/.test(id);
  });
  expect(wrong).toEqual([]);
  for (const { store: made } of [again, { store }]) made.close();
});

test("life goes on until a later day, and the records that are there stay as they are", () => {
  const { store, clock, records } = sample(100);
  const kinds = [members, membershipPeriods, invoices, payments, supplierPayouts, visits] as RecordKind<Stored>[];
  const before = kinds.map((kind) => records.all(kind));
  clock.set("2031-04-14T18:40:00.000Z"); // ten minutes after midnight in Kolkata
  continueSampleGym({ store, clock });
  const after = kinds.map((kind) => records.all(kind));
  expect(after.map((list, index) => list.slice(0, before[index]?.length))).toEqual(before);
  const added = after.map((list, index) => list.length - (before[index]?.length ?? 0));
  const [joined = 0, paidFor = 0, billed = 0, paid = 0, paidOut = 0] = added;
  expect([joined > 5, paidFor > joined + 20, billed > joined + 20, paid > joined + 10, paidOut]).toEqual([true, true, true, true, 10]);

  expect(records.all(visits).filter(({ arrivedAt }) => arrivedAt >= "2031-04-14T18:30:00.000Z").length).toBeGreaterThan(3);
  continueSampleGym({ store, clock });
  expect(kinds.map((kind) => records.all(kind))).toEqual(after);
  store.close();
});

test("a drawer that was forgotten is closed, and approvals that ran out are followed by others", () => {
  const { store, clock, records } = sample(100);
  clock.set("2031-04-14T10:00:00.000Z");
  continueSampleGym({ store, clock });
  const [branch] = records.all(branches);
  const drawers = records.where(cashSessions, { branchId: branch?.id }).toSorted((a, b) => (a.openedAt < b.openedAt ? -1 : 1));
  const closings = drawers.map(({ id }) => records.where(cashCounts, { sessionId: id }).findLast(({ purpose }) => purpose === "closing"));
  expect(drawers.map(({ state }) => state).slice(-7)).toEqual([...Array(6).fill("closed"), "open"]);
  expect(drawers.at(-1)?.openedAt).toBe("2031-04-14T00:30:00.000Z");
  // Each begins after the end of the one before, with the cash that was counted then.
  const wrong = drawers.slice(-7).filter(({ openedAt, opening }, index) => {
    const before = closings.at(index - 8);
    return !before?.completedAt || before.completedAt > openedAt || before.countedAmountMinor !== opening.amountMinor;
  });
  expect(wrong).toEqual([]);
  expect(records.all(accessGrants).filter(({ expiresAt }) => expiresAt > clock.now)).toMatchObject([{ kind: "trial" }, { kind: "provisional" }]);
  store.close();
});

test("every state that a screen can show is there", () => {
  const { store, records } = sample(300);
  const today = "2031-03-01";
  const arrivedToday = records.between(visits, "arrivedAt", Date.parse("2031-02-28T18:30:00Z"), Date.parse("2031-03-01T18:30:00Z"));
  const unbilled = records
    .all(membershipPeriods)
    .filter(({ id, memberId }) => records.get(members, memberId)?.homeBranchId && records.where(invoices, { membershipPeriodId: id }).length === 0);
  const free = records.all(planRevisions).filter(({ priceMinor }) => priceMinor === 0);
  const former = records.all(staffAssignments).filter(({ endedAt }) => endedAt);
  const states = {
    "a current period without an invoice": unbilled.some(({ lastValidDate }) => lastValidDate >= today),
    "an ended period without an invoice": unbilled.some(({ lastValidDate }) => lastValidDate < today),
    "a period of a free plan": records.all(membershipPeriods).some(({ planRevisionId }) => free.some(({ id }) => id === planRevisionId)),
    "a period of selected branches": records.all(membershipPeriods).some(({ branchScope }) => branchScope === "selected"),
    "a photo": records.all(memberPhotos).length > 0,
    "a long history of payments": records.all(members).some(({ id }) => records.where(payments, { memberId: id }).length > 50),
    "a voided payment": records.all(voidedPayments).length > 0,
    "a corrected visit": arrivedToday.some(({ latestCorrectionId, invalid }) => latestCorrectionId && !invalid),
    "an invalidated visit": arrivedToday.some(({ invalid }) => invalid),
    "a visit added later": arrivedToday.some(({ source }) => source === "retrospective"),
    "a visit without a period": arrivedToday.some(({ admissionBasis }) => admissionBasis === "no_current_period"),
    "a visit outside the plan": arrivedToday.some(({ outsideScope }) => outsideScope),
    "a visit synced hours late": arrivedToday.some(({ arrivedAt, syncedAt }) => Date.parse(syncedAt ?? arrivedAt) - Date.parse(arrivedAt) > 7_200_000),
    "more pass changes than a page": records.all(memberPassEvents).length > 50,
    "a note that the member sees": records.all(noteRevisions).some(({ memberVisible }) => memberVisible),
    "a measurement with a note": records.all(measurementRevisions).some(({ note }) => note),
    "a right of somebody who left": former.some(({ id }) => records.where(financeGrants, { assignmentId: id, revokedAt: null }).length > 0),
    "an unpaid bill": records
      .all(supplierBills)
      .some(({ id, effectiveAmountMinor }) => effectiveAmountMinor && records.where(supplierPayouts, { billId: id }).length === 0),
    "a cancelled bill": records.all(supplierBills).some(({ cancelled }) => cancelled),
    "a corrected verification of a deposit": records.all(depositVerifications).some(({ correction }) => correction),
  };
  expect(Object.entries(states).filter(([, isThere]) => !isThere)).toEqual([]);
  store.close();
});

// What is made for each member has its bounds: without them a large gym takes minutes to make.
test("a very large gym has no more visits and payments than others", () => {
  const { store, records } = sample(10_000);
  expect(records.all(members)).toHaveLength(10_000);
  const [came, paid] = [records.all(visits).length, records.all(payments).length];
  expect([came > 15_000, came < 30_000, paid > 500, paid < 5_000]).toEqual([true, true, true, true]);
  store.close();
});
