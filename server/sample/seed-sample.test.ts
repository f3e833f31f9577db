/*
 * Checks the made-up gym: its records agree with each other, `liveOn` carries it to later days
 * without touching what is there, and the states that screens can show have their examples.
 * `sample` makes a fresh gym on a clock of its own; a test then moves that clock, calls `liveOn`
 * and reads the records directly. Only the test of a running server goes through the client
 * instead.
 */
import { FINANCE_REPORT_METRICS } from "@/contracts/finance/finance-report-metrics";
import { accessGrantStatus, accessGrants } from "@/server/records/attendance/access-grant";
import { memberPassEvents } from "@/server/records/attendance/member-pass";
import { visits } from "@/server/records/attendance/visits";
import { cashCounts, cashHandovers, cashSessions, depositReclassifications, depositVerifications } from "@/server/records/cash";
import { type Branch, branches, gyms } from "@/server/records/gyms";
import { measurementRevisions } from "@/server/records/members/body-measurement";
import { members } from "@/server/records/members/member";
import { noteRevisions } from "@/server/records/members/member-note";
import { memberPhotos } from "@/server/records/members/member-photo";
import { membershipPeriods } from "@/server/records/members/membership-period";
import { planRevisions } from "@/server/records/members/membership-plan";
import { announcements } from "@/server/records/messages/announcement";
import { invoices } from "@/server/records/payments/invoices";
import { payments, voidedPayments } from "@/server/records/payments/payments";
import { type SupplierBill, supplierBills, supplierPayouts } from "@/server/records/suppliers";
import { financeGrants, type StaffAssignment, staffAssignments } from "@/server/records/team/staff";
import { isPending, staffInvitations } from "@/server/records/team/staff-invitations";
import { addDays, businessDateAt, startOfDay } from "@/server/store/business-dates";
import { Clock } from "@/server/store/clock";
import type { RecordKind, Stored } from "@/server/store/record-kind";
import { Records } from "@/server/store/records";
import { Store } from "@/server/store/store";
import { startTestServer } from "@/server/testing/test-server";
import { actAsStaff } from "./act-as-staff";
import { liveOn } from "./live-on";
import { seedSample } from "./seed-sample";

const MINUTES = 60_000;
const DAYS = 24 * 60 * MINUTES;

/**
 * Each call has a store of its own, which the test has to close. The first `Records`, with null,
 * finds the gym; the returned ones are bound to it.
 */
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
  // The clock differs by weeks, so names and ids must depend on the seed and not on the date.
  const again = sample(300, "2031-04-17T10:00:00.000Z");
  expect(again.records.all(members).map(({ id, displayName }) => [id, displayName])).toEqual(
    records.all(members).map(({ id, displayName }) => [id, displayName]),
  );
  expect(again.gym.id).toBe(gym.id);

  const all = records.all(members);
  // The numbers run without a gap in stored order, from "0001" to "0300".
  expect(all.map(({ memberNumber }) => memberNumber)).toEqual(all.map((_, index) => String(index + 1).padStart(4, "0")));
  // Sorting by the time of joining must change nothing: a higher number never goes with an earlier
  // time.
  expect(all.toSorted((a, b) => (a.createdAt < b.createdAt ? -1 : 1))).toEqual(all);
  const wrong = all.filter(({ id, createdAt }) => {
    const periods = records.where(membershipPeriods, { memberId: id });
    // A period may not begin on the last valid day of the one before, only after it; the first has
    // nothing to be compared with.
    const inOrder = periods.every(({ startDate, lastValidDate }, index) => startDate <= lastValidDate && startDate > (periods[index - 1]?.lastValidDate ?? ""));
    // Times are compared as text, which works for ISO times of the same form. A visit without a
    // checkout passes, since the default "2031-03-01T10:00" sorts before the limit; a checkout
    // after the gym's present moment doesn't.
    const possible = records
      .where(visits, { memberId: id })
      .every(({ arrivedAt, checkedOutAt }) => createdAt <= arrivedAt && (checkedOutAt ?? "2031-03-01T10:00") <= "2031-03-01T10:00:01");
    // The pattern is that of a random UUID: version digit 4, and 8, 9, a or b at the start of the
    // fourth group.
    return !inOrder || !possible || !/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/.test(id);
  });
  expect(wrong).toEqual([]);
  for (const { store: made } of [again, { store }]) made.close();
});

test("life goes on until a later day, and the records that are there stay as they are", () => {
  const { store, clock, records } = sample(100);
  const kinds = [members, membershipPeriods, invoices, payments, supplierPayouts] as RecordKind<Stored>[];
  const before = kinds.map((kind) => records.all(kind));
  clock.set("2031-04-14T18:40:00.000Z"); // ten minutes after midnight in Kolkata
  liveOn({ store, clock });
  const after = kinds.map((kind) => records.all(kind));
  // The old rows must still come first and be equal, so new ones are only added behind them.
  expect(after.map((list, index) => list.slice(0, before[index]?.length))).toEqual(before);
  const added = after.map((list, index) => list.length - (before[index]?.length ?? 0));
  const [joined = 0, paidFor = 0, billed = 0, paid = 0, paidOut = 0] = added;
  // Joining alone can't explain these numbers: with 5 people joined, more than 25 new periods,
  // more than 25 invoices and more than 15 payments are needed, so others must have renewed.
  expect([joined > 2, paidFor > joined + 20, billed > joined + 20, paid > joined + 10, paidOut]).toEqual([true, true, true, true, 10]);

  // 18:30Z is midnight in Kolkata, so these visits fall into the first ten minutes of the new day.
  expect(records.all(visits).filter(({ arrivedAt }) => arrivedAt >= "2031-04-14T18:30:00.000Z").length).toBeGreaterThan(3);
  // No half hour has passed and the day is the same, so `liveOn` returns before its first step.
  liveOn({ store, clock });
  expect(kinds.map((kind) => records.all(kind))).toEqual(after);
  store.close();
});

test("whom somebody entered does nothing by themselves, and what was entered is kept for longer than what was made up", () => {
  const { store, clock, gym, records } = sample(100);
  const [owner] = records.where(staffAssignments, { role: "owner" }) as [StaffAssignment];
  const [branch] = records.all(branches) as [Branch];
  // The owner enters these through the application's own procedures, so they are stored like what
  // a person typed in.
  const api = actAsStaff(records, gym.id)(owner, clock.now);
  const entered = store.write(() => {
    const { id: memberId } = api.members.create({ displayName: "Somebody Real", homeBranchId: branch.id });
    const period = api.membershipPeriods.create({ memberId, planKind: "monthly" });
    const visit = api.attendanceVisits.record({ memberId, branchId: branch.id, expectedAssignmentId: owner.id });
    return { memberId, periodId: period.id, visitId: visit.id };
  });
  const before = records.get(visits, entered.visitId);
  const count = records.all(visits).length;
  // One look a day for 90 days: each finds a new day and runs the daily steps, `forgetOldVisits`
  // among them.
  for (let day = 1; day <= 90; day++) {
    clock.set(new Date(Date.parse("2031-03-01T10:00:00.000Z") + day * DAYS).toISOString());
    liveOn({ store, clock });
  }
  const { memberId } = entered;
  expect(records.where(membershipPeriods, { memberId }).map(({ id }) => id)).toEqual([entered.periodId]);
  // The visit must be equal in every field, so no step may check it out, change it or drop it.
  expect(records.where(visits, { memberId })).toEqual([before]);
  expect(records.where(accessGrants, { memberId })).toEqual([]);
  // Ninety days of visits would pile up if none were dropped; the total has to stay below twice
  // the number at the start.
  expect(records.all(visits).length).toBeLessThan(2 * count);
  store.close();
});

test("nobody comes twice on a day, nor while they are still there, however often somebody looks", () => {
  const { store, clock, gym, records } = sample(100);
  const start = clock.time;
  // Half an hour is just enough: `liveOn` skips a look only when less than 30 minutes have passed.
  // The 72 looks make 36 hours and so cross a midnight.
  for (let look = 1; look <= 72; look++) {
    clock.set(new Date(start + look * 30 * MINUTES).toISOString());
    liveOn({ store, clock });
  }
  const ordered = records.all(visits).toSorted((a, b) => (a.arrivedAt < b.arrivedAt ? -1 : 1));
  // The visits were sorted by arrival before they are grouped, so `index - 1` is the same member's
  // visit before.
  const wrong = [...Map.groupBy(ordered, ({ memberId }) => memberId).values()].flatMap((ofMember) =>
    ofMember.filter(({ arrivedAt }, index) => {
      const last = ofMember[index - 1];
      const [day, lastDay] = [arrivedAt, last?.arrivedAt].map((at) => at && businessDateAt(at, gym.timezone));
      // Wrong is a second arrival on the same day of the gym's timezone, or one before the last
      // checkout, which also covers a stay past midnight.
      return last && (day === lastDay || (last.checkedOutAt ?? "") > arrivedAt);
    }),
  );
  expect(wrong).toEqual([]);
  store.close();
});

test("the regular bills go on after somebody has paid a part of one, down to the last paisa", () => {
  const { store, clock, gym, records } = sample(100);
  const until = (now: string) => {
    clock.set(now);
    liveOn({ store, clock });
  };
  until("2031-03-06T10:00:00.000Z");
  const bill = records.where(supplierBills, { category: "electricity" }).at(-1) as SupplierBill;
  const [owner] = records.where(staffAssignments, { role: "owner" }) as [StaffAssignment];
  const { supplierFinance } = actAsStaff(records, gym.id)(owner, clock.now);
  const evidence = { evidenceKind: "bank_record", evidenceReference: "Line 4", accountReference: "Current account", externalReference: "NE1" } as const;
  // All but 110,010 paise, which is 1,100.10 rupees, an amount that a calculation in whole rupees
  // would miss.
  const money = { amountMinor: (bill.effectiveAmountMinor ?? 0) - 110_010, currency: gym.currency, method: "bank_transfer", actualMoneyAt: clock.now } as const;
  const { id: billId, supplierId, branchId } = bill;
  store.write(() => supplierFinance.payouts.record({ billId, supplierId, branchId, ...money, ...evidence, cashMovementId: null }));
  until("2031-04-06T10:00:00.000Z");
  // The next payout has to be exactly the rest, not the full bill again, and there may be no
  // third.
  expect(records.where(supplierPayouts, { billId }).map(({ amountMinor }) => amountMinor)).toEqual([money.amountMinor, 110_010]);
  // A new bill in April shows that the part payment didn't stop the series.
  expect(records.where(supplierBills, { category: "electricity" }).at(-1)?.createdAt).toMatch(/^2031-04/);
  store.close();
});

test("a drawer that was forgotten is closed, and others follow", () => {
  const { store, clock, records } = sample(100);
  // More than six weeks pass in a single look, so the drawers in between have to be made up at
  // once.
  clock.set("2031-04-14T10:00:00.000Z");
  liveOn({ store, clock });
  const [branch] = records.all(branches);
  const drawers = records.where(cashSessions, { branchId: branch?.id }).toSorted((a, b) => (a.openedAt < b.openedAt ? -1 : 1));
  // `findLast` takes the closing count that was stored last, should a drawer have more than one.
  const closings = drawers.map(({ id }) => records.where(cashCounts, { sessionId: id }).findLast(({ purpose }) => purpose === "closing"));
  expect(drawers.map(({ state }) => state).slice(-7)).toEqual([...Array(6).fill("closed"), "open"]);
  // 00:30Z is 06:00 in Kolkata.
  expect(drawers.at(-1)?.openedAt).toBe("2031-04-14T00:30:00.000Z");
  // Each begins after the end of the one before, with the cash that was counted then.
  const wrong = drawers.slice(-7).filter(({ openedAt, opening }, index) => {
    // The last seven drawers have the indices 0 to 6 here and -7 to -1 in the full list, so `index
    // - 8` is the drawer before: 0 gives -8, and 6 gives -2. An eighth drawer has to exist for the
    // first of them.
    const before = closings.at(index - 8);
    return !before?.completedAt || before.completedAt > openedAt || before.countedAmountMinor !== opening.amountMinor;
  });
  expect(wrong).toEqual([]);
  store.close();
});

/** The states that a screen can show and that the gym has no example of. */
function missingExamples({ records, gym, clock }: Pick<ReturnType<typeof sample>, "records" | "gym" | "clock">): string[] {
  const now = clock.now;
  const today = businessDateAt(now, gym.timezone);
  // Reaches from midnight in the gym's timezone until now: the examples of visits have to be among
  // today's, and older ones don't count.
  const arrivedToday = records.between(visits, "arrivedAt", startOfDay(today, gym.timezone), Date.parse(now));
  // Periods of people without a home branch are left out and can't serve as the example.
  const unbilled = records
    .all(membershipPeriods)
    .filter(({ id, memberId }) => records.get(members, memberId)?.homeBranchId && records.where(invoices, { membershipPeriodId: id }).length === 0);
  const free = records.all(planRevisions).filter(({ priceMinor }) => priceMinor === 0);
  const former = records.all(staffAssignments).filter(({ endedAt }) => endedAt);
  const [owner] = records.where(staffAssignments, { role: "owner" });
  // The last 30 days with today, asked for as the owner.
  const { rows } = actAsStaff(records, gym.id)(owner as StaffAssignment, now).financeReports.summary({ from: addDays(today, -29), to: today });
  // Each key is the message that a failing test shows. A visit synced late needs more than two
  // hours between arrival and sync (7,200,000 ms), and whoever trains now came less than 90
  // minutes ago (5,400,000 ms). Grants of access count only while they are active, and two
  // different kinds have to be there. A metric of the reports needs an amount above zero, except
  // the cash corrections, whose row alone is enough.
  const states = {
    "a current period without an invoice": unbilled.some(({ startDate, lastValidDate }) => startDate <= today && lastValidDate >= today),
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
    "somebody who trains now": arrivedToday.some(({ checkedOutAt, arrivedAt }) => !checkedOutAt && Date.parse(now) - Date.parse(arrivedAt) < 5_400_000),
    "a free trial and an access without payment":
      new Set(records.all(accessGrants).flatMap((grant) => (accessGrantStatus(grant, now) === "active" ? grant.kind : []))).size === 2,
    "more pass changes than a page": records.all(memberPassEvents).length > 50,
    "a note that the member sees": records.all(noteRevisions).some(({ memberVisible }) => memberVisible),
    "a measurement with a note": records.all(measurementRevisions).some(({ note }) => note),
    "a right of somebody who left": former.some(({ id }) => records.where(financeGrants, { assignmentId: id, revokedAt: null }).length > 0),
    "a pending invitation": records.all(staffInvitations).some((invitation) => isPending(invitation, now)),
    "a scheduled announcement": records.all(announcements).some(({ status, scheduledAt }) => status === "scheduled" && scheduledAt > now),
    "an unpaid bill": records
      .all(supplierBills)
      .some(({ id, effectiveAmountMinor }) => effectiveAmountMinor && records.where(supplierPayouts, { billId: id }).length === 0),
    "a cancelled bill": records.all(supplierBills).some(({ cancelled }) => cancelled),
    "a corrected verification of a deposit": records.all(depositVerifications).some(({ correction }) => correction),
    "an opening that nobody counted": records.all(cashSessions).some(({ opening }) => opening.amountMinor === null),
    ...hasEach("count", cashCounts, records, ({ purpose, state }) => [purpose, state], ["baseline", "abandoned"]),
    ...hasEach("handover", cashHandovers, records, ({ status }) => [status], ["incomplete", "complete", "exceptional", "cancelled"]),
    ...hasEach("reclassification", depositReclassifications, records, ({ status }) => [status], ["pending", "approved", "rejected"]),
    ...Object.fromEntries(
      FINANCE_REPORT_METRICS.map((wanted) => [
        `${wanted} in the reports`,
        rows.some(({ metric, amountMinor }) => metric === wanted && (amountMinor > 0 || wanted === "cash_recording_corrections")),
      ]),
    ),
  };
  // Keeps the names whose value is falsy, so an empty list means that no example is missing.
  return Object.entries(states).flatMap(([state, isThere]) => (isThere ? [] : state));
}

/**
 * Gathers what `statesOf` gives for all records into one set, so a purpose and a state of a count
 * are looked up alike. The wanted "complete" of a "handover" gives the key "complete handover".
 */
function hasEach<T extends Stored>(name: string, kind: RecordKind<T>, records: Records, statesOf: (record: T) => string[], wanted: string[]) {
  const known = new Set(records.all(kind).flatMap(statesOf));
  return Object.fromEntries(wanted.map((state) => [`${state} ${name}`, known.has(state)]));
}

// The looks are milliseconds after the start. 144 steps of 20 minutes are 48 hours; 20 minutes are
// less than the half hour that `liveOn` waits for, so it passes over some of the looks, and still
// nothing may be missing after the last.
test.each([
  { when: "in a new gym", looks: [] },
  { when: "a day later", looks: [DAYS] },
  { when: "in a server that was off for 30 days", looks: [30 * DAYS] },
  { when: "in a server that is looked at every 20 minutes for two days", looks: Array.from({ length: 144 }, (_, index) => (index + 1) * 20 * MINUTES) },
])("every state that a screen can show is there $when", ({ looks }) => {
  const gym = sample(300);
  const start = gym.clock.time;
  for (const later of looks) {
    gym.clock.set(new Date(start + later).toISOString());
    liveOn(gym);
  }
  expect(missingExamples(gym)).toEqual([]);
  gym.store.close();
});

test("a running server shows a new day without being started anew, and a still one does not", async () => {
  const visitsOn = async (still: boolean) => {
    const server = await startTestServer({ still });
    // The clock is moved while the server runs, so visits on that day can only come from the
    // server carrying the gym on before it answers.
    server.service.clock.set(new Date(Date.now() + 2 * DAYS).toISOString());
    const { visitsToday } = await server.signIn("owner@tovrek.test").api.gymSummary.today();
    await server.close();
    return visitsToday.total;
  };
  // The still server must say 0, which shows that no visit was made ahead for a day two days away.
  expect([await visitsOn(false), await visitsOn(true)]).toEqual([expect.any(Number), 0]);
  expect(await visitsOn(false)).toBeGreaterThan(3);
});

// What is made for each member has its bounds: without them a large gym takes minutes to make.
test("a very large gym has no more visits and payments than others", () => {
  const { store, records } = sample(10_000);
  expect(records.all(members)).toHaveLength(10_000);
  const [came, paid] = [records.all(visits).length, records.all(payments).length];
  // Fewer than 30,000 visits for 10,000 people are under three each on average; the lower bounds
  // make sure that the gym isn't nearly empty instead.
  expect([came > 15_000, came < 30_000, paid > 500, paid < 5_000]).toEqual([true, true, true, true]);
  store.close();
});
