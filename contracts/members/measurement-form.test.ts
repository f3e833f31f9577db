/*
 * Tests the form rules without a screen: typed text becomes values or messages, a stored entry
 * becomes form text and chart points, and failure codes become sentences. The error cases compare
 * the whole result, so an extra message fails them as well.
 */
import {
  emptyMeasurementForm,
  formatMetric,
  formFromEntry,
  measurementCopy,
  measurementFailureCopy,
  metricSeries,
  metricsWithData,
  parseMeasurementForm,
} from "./measurement-form";

/**
 * Starts from a form that parses, since the weight is the only field needed by default. Each case
 * then changes just what it is about.
 */
const typed = (fields: Partial<typeof emptyMeasurementForm>) => ({ ...emptyMeasurementForm, weightKg: "72", ...fields });

// A number is tested for its shape, then its decimals, then its bounds, so 400.01 has two decimals
// on purpose: it gets past the decimals and reaches the upper bound. The last case breaks two
// fields to show that parsing does not stop at the first.
test.each([
  { rule: "decimals count as typed", form: { waistCm: "80.50" }, errors: { waistCm: "Waist can have at most 1 decimal." } },
  { rule: "a weight has two decimals", form: { weightKg: "72.505" }, errors: { weightKg: "Weight can have at most 2 decimals." } },
  { rule: "400 is the highest weight", form: { weightKg: "400.01" }, errors: { weightKg: "Weight must be between 20 and 400 kg." } },
  { rule: "body fat has its own bounds", form: { bodyFatPct: "1.9" }, errors: { bodyFatPct: "Body fat must be between 2 and 75 %." } },
  { rule: "a weight is needed", form: { weightKg: " " }, errors: { weightKg: "Weight is required." } },
  { rule: "a date has two digits for its month", form: { measuredOn: "2026-1-02" }, errors: { measuredOn: "Use a valid date." } },
  { rule: "a date may be required", options: { requireDate: true }, errors: { measuredOn: "Choose the date measured." } },
  {
    rule: "tomorrow is refused",
    form: { measuredOn: "2026-03-02" },
    options: { today: "2026-03-01" },
    errors: { measuredOn: "The date cannot be in the future." },
  },
  {
    rule: "every wrong field has its message",
    form: { weightKg: "7e1", note: "n".repeat(201) },
    errors: { weightKg: "Weight must be a number.", note: "The note can have at most 200 characters." },
  },
])("$rule", ({ form = {}, options, errors }) => {
  expect(parseMeasurementForm(typed(form), options)).toEqual({ ok: false, errors });
});

// Number() would accept several of these, such as "7e1" as 70 and ".5" as 0.5, so the pattern has
// to refuse them. The last one is written in digits other than 0 to 9.
test.each([".5", "72.", "+72", "-72", "7e1", "72,5", "٧٢"])("%s is no number", (weightKg) => {
  expect(parseMeasurementForm(typed({ weightKg }))).toEqual({ ok: false, errors: { weightKg: "Weight must be a number." } });
});

test("empty fields read as null and an empty date as no date", () => {
  // Spaces and a leading zero do no harm: " 072 " is read as 72. A note of spaces alone becomes
  // null.
  expect(parseMeasurementForm(typed({ weightKg: " 072 ", note: "  " }))).toEqual({
    ok: true,
    value: { weightKg: 72, waistCm: null, chestCm: null, armCm: null, bodyFatPct: null, note: null },
  });
});

test("a stored measurement fills the form, the chart and the table", () => {
  // Has two metrics filled and three null, so the checks below can tell which ones are left out.
  const entry = {
    id: "0f0e0d0c-0b0a-4908-8706-050403020100",
    revisionNo: 1,
    revisionCount: 1,
    measuredOn: "2026-03-01",
    weightKg: 72.5,
    waistCm: null,
    chestCm: null,
    armCm: null,
    bodyFatPct: 18,
    note: null,
    recordedByKind: "staff" as const,
    recordedByName: null,
    firstRecordedAt: "2026-03-01T10:00:00.000Z",
    revisedAt: "2026-03-01T10:00:00.000Z",
  };
  expect(formFromEntry(entry)).toEqual({ ...emptyMeasurementForm, measuredOn: "2026-03-01", weightKg: "72.5", bodyFatPct: "18" });
  // The order comes from measurementMetrics, not from the entry.
  expect(metricsWithData([entry]).map(({ key }) => key)).toEqual(["weightKg", "bodyFatPct"]);
  // The second measurement has no body fat and adds no point, not even one of 0.
  expect(metricSeries([entry, { ...entry, bodyFatPct: null }], "bodyFatPct")).toEqual([{ date: "2026-03-01", value: 18 }]);
  // A key outside the metrics gives the bare number without a unit.
  expect([formatMetric(72.5, "weightKg"), formatMetric(null, "weightKg"), formatMetric(3, "height")]).toEqual(["72.5 kg", "—", "3"]);
});

// A conflict without a reason reads as a stale revision, and a code without its own case falls to
// the general server sentence.
test.each([
  { code: "CONFLICT", reason: undefined, copy: measurementCopy.stale },
  { code: "CONFLICT", reason: "request_key_reused" as const, copy: measurementCopy.reused },
  { code: "TOO_MANY_REQUESTS", reason: undefined, copy: measurementCopy.server },
  { code: undefined, reason: undefined, copy: measurementCopy.network },
])("$code with $reason has its sentence", ({ code, reason, copy }) => expect(measurementFailureCopy(code, reason)).toBe(copy));
