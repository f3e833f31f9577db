/*
 * Checks the staff inputs for creating and correcting a measurement: decimals per metric, the
 * trimmed length of the request key, and the date that a correction needs.
 */
import * as v from "valibot";
import { correctBodyMeasurementInput, createBodyMeasurementInput } from "./body-measurements";

const ID = "0f0e0d0c-0b0a-4908-8706-050403020100";
/**
 * Valid as it stands, so a failure comes from the changed field. The capitals in the id let the
 * last test see it lower-cased.
 */
const weighed = { memberId: ID.toUpperCase(), weightKg: 72.35, requestKey: "12345678" };

test.each([
  { rule: "72.3 has one decimal, whatever floating point makes of it", change: { waistCm: 72.3 }, issues: [] },
  { rule: "a girth has one decimal", change: { waistCm: 72.35 }, issues: ["waistCm: at most 1 decimal"] },
  { rule: "a weight has two", change: { weightKg: 72.355 }, issues: ["weightKg: at most 2 decimals"] },
  { rule: "a girth may be left empty", change: { waistCm: null }, issues: [] },
])("$rule", ({ change, issues }) => {
  const result = v.safeParse(createBodyMeasurementInput, { ...weighed, ...change });
  expect((result.issues ?? []).map((issue) => `${v.getDotPath(issue)}: ${issue.message}`)).toEqual(issues);
});

test("a request key has at least 8 characters after trimming", () => {
  // Nine characters as typed, but seven once the spaces are gone.
  expect(v.is(createBodyMeasurementInput, { ...weighed, requestKey: " 1234567 " })).toBe(false);
});

test("a correction names its date", () => {
  const correction = { ...weighed, measurementId: ID, expectedRevisionNo: 1 };
  expect(v.is(correctBodyMeasurementInput, correction)).toBe(false);
  // The leap day is a real date, so only the missing date made the parse above fail.
  expect(v.parse(correctBodyMeasurementInput, { ...correction, measuredOn: "2024-02-29" }).memberId).toBe(ID);
});
