/*
 * Runs body measurements and the right to record them through the API, as reception and as owner.
 * The tests share one server, a fixed clock and one member, so what an earlier test records or
 * changes is still there for the later ones.
 */
import { randomUUID } from "node:crypto";
import { owner, reception, server } from "@/server/testing/sample-gym";

let memberId: string;
beforeAll(async () => {
  // In Kolkata this is already 00:30 on 2 March, so a date taken from UTC would show up as 1
  // March.
  server.service.clock.set("2031-03-01T19:00:00Z");
  memberId = (await reception.api.members.create({ displayName: "Rani Paul" })).id;
});

/**
 * A new key on every call makes each one a request of its own; a test that wants a repeat sends
 * the same object twice.
 */
const weighed = (weightKg: number) => ({ memberId, weightKg, requestKey: randomUUID() });

test("a measurement is dated by the gym's day, recorded once, and corrected against what was seen", async () => {
  const { create, correct, list, revisions } = reception.api.bodyMeasurements;
  const input = { ...weighed(82.5), waistCm: 90, note: " " };
  const { measurement: first, replayed } = await create(input);
  expect([first.measuredOn, first.note, first.recordedByName, replayed]).toEqual(["2031-03-02", null, "Divya Menon", false]);
  expect(await create(input)).toEqual({ measurement: first, replayed: true });
  await create({ ...weighed(84), measuredOn: "2031-02-01" });

  // The waist is left out on purpose: a correction replaces the whole set of values, so the 90
  // recorded before becomes null.
  const correction = { ...weighed(72.5), measurementId: first.id, expectedRevisionNo: 1, measuredOn: first.measuredOn };
  const { measurement: second } = await correct(correction);
  expect(second).toMatchObject({ revisionNo: 2, revisionCount: 2, weightKg: 72.5, waistCm: null });
  expect(await correct(correction)).toEqual({ measurement: second, replayed: true });
  // With a new key this is no repeat but a second correction of revision 1, which revision 2 has
  // overtaken.
  await expect(correct({ ...correction, requestKey: randomUUID() })).rejects.toMatchObject({ status: 409, data: { error: "stale_revision" } });
  // The entry for 1 February was created later, yet stands second because the list goes by the
  // measured day.
  expect((await list({ memberId })).measurements.map(({ weightKg }) => weightKg)).toEqual([72.5, 84]);
  expect((await revisions({ memberId, measurementId: first.id })).revisions.map(({ weightKg }) => weightKg)).toEqual([72.5, 82.5]);
});

test("nothing is measured tomorrow or for an archived member", async () => {
  const { create } = reception.api.bodyMeasurements;
  // The gym's day is 2 March, so the 3rd is the first date to be refused.
  await expect(create({ ...weighed(80), measuredOn: "2031-03-03" })).rejects.toMatchObject({ status: 400 });
  const { id } = await reception.api.members.create({ displayName: "Tara Rao" });
  await reception.api.members.archive({ memberId: id });
  await expect(create({ ...weighed(80), memberId: id })).rejects.toMatchObject({ status: 409, data: { error: "member_archived" } });
});

test("reception measures where the owner allows it", async () => {
  const { permissions } = await owner.api.measurementPermissions.list();
  const { assignmentId } = permissions.find(({ displayName }) => displayName === "Divya Menon") ?? { assignmentId: "" };
  expect(permissions.map(({ displayName }) => displayName)).not.toContain("Arjun Rao");
  expect(await reception.api.measurementPermissions.access()).toEqual({ canRecord: true });
  // The right is not given back, so a test that measures as reception has to stand above this one.
  await owner.api.measurementPermissions.set({ assignmentId, canRecord: false });
  expect(await reception.api.measurementPermissions.access()).toEqual({ canRecord: false });
  await expect(reception.api.bodyMeasurements.list({ memberId })).rejects.toMatchObject({ status: 403 });
  await expect(reception.api.measurementPermissions.list()).rejects.toMatchObject({ status: 403 });
});
