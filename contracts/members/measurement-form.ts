/*
 * Turns the text of a measurement form into write values or messages, and stored measurements back
 * into text, chart points and labels. parseMeasurementForm runs through the metric table, joins
 * each row with its limits and collects the errors of all fields before it decides. formFromEntry
 * goes the other way, so an entry can be opened for correction and parsed again. Failure codes
 * from a write are mapped to fixed sentences. The functions keep no state and do not change their
 * arguments.
 */
import type { InferOutput } from "valibot";
import type { RefusalOf } from "@/contracts/contract";
import type { bodyMeasurementEntryOutput } from "./body-measurements";
import { MEASUREMENT_LIMITS, type MeasurementMetricKey, measurementNoteMaxLength } from "./measurement-limits";

/*
 * The rules of the measurement form: what was typed becomes the values of a write, or one message per wrong field.
 * Screens load this file, so it builds no records.
 */

type Measurement = InferOutput<typeof bodyMeasurementEntryOutput>;

/**
 * The order here is the order in which the metrics are parsed and in which metricsWithData returns
 * them. The const assertion keeps the literal keys and labels, while satisfies checks each key
 * against the known metrics.
 */
export const measurementMetrics = [
  { key: "weightKg", label: "Weight", unit: "kg" },
  { key: "waistCm", label: "Waist", unit: "cm" },
  { key: "chestCm", label: "Chest", unit: "cm" },
  { key: "armCm", label: "Arm", unit: "cm" },
  { key: "bodyFatPct", label: "Body fat", unit: "%" },
] as const satisfies readonly { key: MeasurementMetricKey; label: string; unit: string }[];

/**
 * Each field is the raw text of an input, so an unfinished number can be held until it is parsed.
 */
export type MeasurementFormText = Record<"measuredOn" | MeasurementMetricKey | "note", string>;

export const emptyMeasurementForm: MeasurementFormText = {
  measuredOn: "",
  weightKg: "",
  waistCm: "",
  chestCm: "",
  armCm: "",
  bodyFatPct: "",
  note: "",
};

export type MeasurementFormOptions = {
  /**
   * False when left out, so an empty date is accepted unless the caller asks for one.
   */
  requireDate?: boolean;
  /** "YYYY-MM-DD"; when given, a later date is refused. */
  today?: string;
};

export type ParsedMeasurement = {
  /** Absent when the field was empty. */
  measuredOn?: string;
  /**
   * Never null, unlike the other metrics: a form without a weight does not parse.
   */
  weightKg: number;
  waistCm: number | null;
  chestCm: number | null;
  armCm: number | null;
  bodyFatPct: number | null;
  note: string | null;
};

/**
 * A row of measurementMetrics joined with its limits, which is all that parseNumber needs for a
 * check and its message.
 */
export type MetricRule = { key: MeasurementMetricKey; label: string; unit: string; min: number; max: number; decimals: number };

/**
 * A field without an entry has no error, so an empty object means that the form is right.
 */
export type MeasurementFormErrors = Partial<Record<keyof MeasurementFormText, string>>;

/**
 * Checks each field even after one has failed, so the user sees all the messages at once. The
 * result holds either the values or the errors, never both.
 */
export function parseMeasurementForm(
  form: MeasurementFormText,
  { requireDate = false, today }: MeasurementFormOptions = {},
): { ok: true; value: ParsedMeasurement } | { ok: false; errors: MeasurementFormErrors } {
  const errors: MeasurementFormErrors = {};
  const numbers: Partial<Record<MeasurementMetricKey, number | null>> = {};
  for (const metric of measurementMetrics) {
    const parsed = parseNumber(form[metric.key], { ...metric, ...MEASUREMENT_LIMITS[metric.key] }, metric.key === "weightKg");
    // A string is a message and a number or null is a value, so the type alone tells them apart.
    if (typeof parsed === "string") errors[metric.key] = parsed;
    else numbers[metric.key] = parsed;
  }

  const measuredOn = form.measuredOn.trim();
  // An empty date gives false when none is required, and the line below takes that as no error.
  const dateError = measuredOn === "" ? requireDate && "Choose the date measured." : wrongDate(measuredOn, today);
  if (dateError) errors.measuredOn = dateError;

  const note = form.note.trim();
  // Measured after trimming, so spaces at the ends do not count. With a limit of 200, a note of
  // 200 characters passes and one of 201 does not.
  if (note.length > measurementNoteMaxLength) errors.note = `The note can have at most ${measurementNoteMaxLength} characters.`;

  const { weightKg, waistCm = null, chestCm = null, armCm = null, bodyFatPct = null } = numbers;
  // A missing or wrong weight has already left an error; the typeof test also narrows the type to
  // a number for the return below.
  if (Object.keys(errors).length > 0 || typeof weightKg !== "number") return { ok: false, errors };
  // Spreading the empty text adds no key, so measuredOn is absent instead of being "". An empty
  // note becomes null.
  return { ok: true, value: { ...(measuredOn && { measuredOn }), weightKg, waistCm, chestCm, armCm, bodyFatPct, note: note || null } };
}

/** The number, null for an empty optional field, or the message. Decimals count as typed: 80.50 has two. */
function parseNumber(typed: string, { label, unit, min, max, decimals }: MetricRule, required: boolean): number | null | string {
  const digits = typed.trim();
  if (digits === "") return required ? `${label} is required.` : null;
  // Needs digits before the point and, if there is a point, after it. Signs, commas and exponents
  // do not match, though Number() would take some of them.
  const match = /^[0-9]+(?:\.([0-9]+))?$/.exec(digits);
  if (!match) return `${label} must be a number.`;
  // The group is undefined without a fraction and then counts as no decimals. It works on the text
  // because a number no longer knows its trailing zeros.
  if ((match[1] ?? "").length > decimals) return `${label} can have at most ${decimals} ${decimals === 1 ? "decimal" : "decimals"}.`;
  const value = Number(digits);
  // Both bounds are allowed: with 20 to 400 for a weight, 400 passes and 400.01 gets the message.
  return value >= min && value <= max ? value : `${label} must be between ${min} and ${max} ${unit}.`;
}

/** Looks at the form of the date only; the server refuses a day that the calendar lacks. */
function wrongDate(date: string, today: string | undefined): string | undefined {
  // Text such as 2026-02-30 passes this pattern.
  if (!/^[0-9]{4}-[0-9]{2}-[0-9]{2}$/.test(date)) return "Use a valid date.";
  // Comparing text works because year, month and day have a fixed width and stand in that order;
  // today must have the same form. Today itself passes, since only a later date is greater.
  return today !== undefined && date > today ? "The date cannot be in the future." : undefined;
}

/**
 * The reverse of parsing: null becomes an empty field. A stored 72.5 is written as "72.5", without
 * added zeros that would count as decimals.
 */
export function formFromEntry(entry: Measurement): MeasurementFormText {
  const typed = (value: number | null) => (value === null ? "" : String(value));
  return {
    measuredOn: entry.measuredOn,
    weightKg: typed(entry.weightKg),
    waistCm: typed(entry.waistCm),
    chestCm: typed(entry.chestCm),
    armCm: typed(entry.armCm),
    bodyFatPct: typed(entry.bodyFatPct),
    note: entry.note ?? "",
  };
}

/** The points of one metric in the order of the list; measurements without it are left out. */
export function metricSeries(measurements: readonly Measurement[], key: MeasurementMetricKey): { date: string; value: number }[] {
  return measurements.flatMap((measurement) => {
    const value = measurement[key];
    // Tests for null and not for falsiness, so a value of 0 would still be a point.
    return value === null ? [] : [{ date: measurement.measuredOn, value }];
  });
}

export function metricsWithData(measurements: readonly Measurement[]): (typeof measurementMetrics)[number][] {
  // One measurement with a value is enough to keep a metric; an empty list keeps none.
  return measurementMetrics.filter(({ key }) => measurements.some((measurement) => measurement[key] !== null));
}

/**
 * Takes any text as the key, so a metric without a row in the table still shows its number, only
 * without a unit.
 */
export function formatMetric(value: number | null, key: string): string {
  if (value === null) return "—";
  const metric = measurementMetrics.find((row) => row.key === key);
  return metric ? `${value} ${metric.unit}` : String(value);
}

export const measurementCopy = {
  forbidden: "You do not have permission to record or see measurements for this gym.",
  notFound: "That measurement or member could not be found.",
  invalid: "Check the values and try again. Nothing was saved.",
  stale: "This measurement was changed since you opened it. Reopen it to see the latest values, then correct it again.",
  archived: "Measurements cannot be added for an archived member.",
  reused: "This save conflicts with an earlier one, so nothing was written. Start a new save to try again.",
  signIn: "Your session has ended. Sign in again to continue.",
  network: "The request could not be completed. Check your connection and try again.",
  server: "Something went wrong on our side. Nothing was saved. Try again.",
} as const;

/** Without a code no answer came. */
export function measurementFailureCopy(code: string | null | undefined, reason?: RefusalOf<"bodyMeasurements"> | null): string {
  // The reason matters only for a conflict, where one code covers several cases; the other codes
  // have one sentence each.
  switch (code) {
    case null:
    case undefined:
      return measurementCopy.network;
    case "UNAUTHORIZED":
      return measurementCopy.signIn;
    case "FORBIDDEN":
      return measurementCopy.forbidden;
    case "NOT_FOUND":
      return measurementCopy.notFound;
    case "BAD_REQUEST":
      return measurementCopy.invalid;
    case "CONFLICT":
      if (reason === "member_archived") return measurementCopy.archived;
      // A conflict with no reason, or with one not named here, counts as a stale revision and asks
      // the user to reopen the measurement.
      return reason === "request_key_reused" ? measurementCopy.reused : measurementCopy.stale;
    default:
      return measurementCopy.server;
  }
}
