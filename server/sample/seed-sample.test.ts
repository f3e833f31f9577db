import { families } from "@/server/families";
import { gyms } from "@/server/records/gyms";
import { invoices } from "@/server/records/invoices";
import { members } from "@/server/records/members";
import { membershipPeriods } from "@/server/records/membership-periods";
import { payments } from "@/server/records/payments";
import { supplierPayouts } from "@/server/records/suppliers";
import { visits } from "@/server/records/visits";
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
  seedSample({ store, clock, families }, memberCount);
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

test("a gym of 10,000 members is there at once and answers quickly", () => {
  const started = performance.now();
  const { store, records } = sample(10_000);
  expect(performance.now() - started).toBeLessThan(10_000);
  const list = records.all(members);
  expect([list.length, records.all(visits).length > 15_000]).toEqual([10_000, true]);

  const reading = performance.now();
  for (const { id } of list) records.where(visits, { memberId: id });
  expect((performance.now() - reading) / list.length).toBeLessThan(0.2);
  store.close();
});
