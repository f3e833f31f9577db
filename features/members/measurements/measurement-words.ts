import { formatMetric, measurementMetrics, metricsWithData } from "@/contracts/members/measurement-form";
import type { MemberMeasurement } from "@/features/members/record/member-record";

type LatestValue = { key: string; label: string; value: string };

/** Smaller changes are noise of the scales. */
const SMALLEST_CHANGE = 0.05;

/** The newest value of each metric, with its change since the entry before and since the first one. The entries come newest first. */
export function latestValues(entries: readonly MemberMeasurement[]): LatestValue[] {
  const [latest, previous] = entries;
  if (!latest) return [];
  const first = entries.at(-1)?.id === latest.id ? undefined : entries.at(-1);
  return metricsWithData(entries).flatMap(({ key, label, unit }) => {
    const value = latest[key];
    if (value === null) return [];
    const changes = [changeText(value, previous?.[key], unit, "previous"), changeText(value, first?.[key], unit, "first")].filter(Boolean);
    return { key, label, value: formatMetric(value, key) + (changes.length > 0 ? ` (${changes.join(", ")})` : "") };
  });
}

function changeText(value: number, earlier: number | null | undefined, unit: string, since: string): string {
  if (earlier === null || earlier === undefined) return "";
  // Decimals of the metrics, not those of the processor.
  const change = Math.round((value - earlier) * 100) / 100;
  return Math.abs(change) < SMALLEST_CHANGE ? "" : `${change > 0 ? "+" : "−"}${Math.abs(change).toFixed(1)} ${unit} since ${since}`;
}

type Values = Pick<MemberMeasurement, (typeof measurementMetrics)[number]["key"]>;

/** All metrics but the weight, which stands in the entry's first line. */
export function entryDetails({ waistCm, chestCm, armCm, bodyFatPct }: Values): string[] {
  return [
    waistCm !== null && `waist ${waistCm} cm`,
    chestCm !== null && `chest ${chestCm} cm`,
    armCm !== null && `arm ${armCm} cm`,
    bodyFatPct !== null && `${bodyFatPct}% fat`,
  ].filter((detail) => detail !== false);
}

export function revisionValues(values: Values): string {
  return measurementMetrics.flatMap(({ key, label }) => (values[key] === null ? [] : `${label} ${formatMetric(values[key], key)}`)).join(", ");
}

export function recorderName({ recordedByKind, recordedByName }: Pick<MemberMeasurement, "recordedByKind" | "recordedByName">): string {
  return recordedByKind === "member" ? "The member" : recordedByName || "A staff member";
}
