/*
 * Checks the seeding against stores opened in memory: that a fixed seed repeats itself, that dates
 * agree with one another, that later visits leave the earlier ones alone, and that a large gym is
 * made and read within set times. Each test gets its store, clock and gym from sample and closes
 * the store at the end.
 */
import { Clock } from "../clock";
import { gyms } from "../records/gyms";
import { members } from "../records/members";
import { membershipPeriods } from "../records/membership-periods";
import { Records } from "../records/records";
import { Store } from "../records/store";
import { visits } from "../records/visits";
import { continueSampleVisits } from "./continue-sample";
import { seedSample } from "./seed-sample";

function sample(memberCount: number, now = "2031-03-01T10:00:00.000Z") {
  const store = new Store(":memory:");
  const clock = new Clock();
  clock.set(now);
  seedSample({ store, clock }, memberCount);
  // The gym's id isn't known yet, so the first Records is opened with null to find it; the one
  // returned is bound to that id.
  const [gym] = new Records(store, null).all(gyms);
  if (!gym) throw new Error("No gym was made.");
  return { store, clock, gym, records: new Records(store, gym.id) };
}

test("the same seed gives the same people, and every date makes sense with the others", () => {
  const { store, gym, records } = sample(300);
  // Made 47 days later, so just ids and names are compared: the dates move with the clock.
  const again = sample(300, "2031-04-17T10:00:00.000Z");
  expect(again.records.all(members).map(({ id, displayName }) => [id, displayName])).toEqual(
    records.all(members).map(({ id, displayName }) => [id, displayName]),
  );
  expect(again.gym.id).toBe(gym.id);

  const all = records.all(members);
  expect(all.map(({ memberNumber }) => memberNumber)).toEqual(all.map((_, index) => String(index + 1).padStart(4, "0")));
  expect(all.toSorted((a, b) => (a.createdAt < b.createdAt ? -1 : 1)).at(0)?.memberNumber).toBe("0001");
  // Collects the offending members rather than a yes or no, so a failure shows which they are.
  const wrong = all.filter(({ id, createdAt }) => {
    const periods = records.where(membershipPeriods, { memberId: id });
    const inOrder = periods.every(({ startDate, lastValidDate }, index) => startDate <= lastValidDate && startDate > (periods[index - 1]?.lastValidDate ?? ""));
    // A visit without a check-out falls back to a text within the limit and passes; a check-out
    // after the seeding moment fails.
    const possible = records
      .where(visits, { memberId: id })
      .every(({ arrivedAt, checkedOutAt }) => createdAt <= arrivedAt && (checkedOutAt ?? "2031-03-01T10:00") <= "2031-03-01T10:00:01");
    return !inOrder || !possible || !/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/.test(id);
  });
  expect(wrong).toEqual([]);
  for (const { store: made } of [again, { store }]) made.close();
});

test("people come on a later day too, and the visits that are there stay as they are", () => {
  const { store, clock, records } = sample(100);
  const before = records.all(visits);
  const since = (instant: string) => records.all(visits).filter(({ arrivedAt }) => arrivedAt >= instant);
  clock.set("2031-03-03T18:40:00.000Z"); // ten minutes after midnight in Kolkata
  continueSampleVisits({ store, clock });
  expect(records.all(visits).slice(0, before.length)).toEqual(before);
  // Counts from midnight in Kolkata at the start of 3 March, the whole day that went by in
  // between.
  expect(since("2031-03-02T18:30:00.000Z").length).toBeGreaterThan(20);
  const today = since("2031-03-03T18:30:00.000Z").length;
  expect(today).toBeGreaterThan(3);
  // With a visit already on today's date, a second call returns early and adds none.
  continueSampleVisits({ store, clock });
  expect(since("2031-03-03T18:30:00.000Z")).toHaveLength(today);
  store.close();
});

test("a gym of 10,000 members is there at once and answers quickly", () => {
  const started = performance.now();
  const { store, records } = sample(10_000);
  expect(performance.now() - started).toBeLessThan(10_000);
  const list = records.all(members);
  expect([list.length, records.all(visits).length > 15_000]).toEqual([10_000, true]);

  const reading = performance.now();
  for (const { id } of list) records.where(visits, { memberId: id });
  // An average: the 10,000 lookups may take two seconds together.
  expect((performance.now() - reading) / list.length).toBeLessThan(0.2);
  store.close();
});
