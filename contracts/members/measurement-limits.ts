/** What each value of a body measurement may be; the records and the form read the same table, in this order. */
export const MEASUREMENT_LIMITS = {
  weightKg: { min: 20, max: 400, decimals: 2 },
  waistCm: { min: 20, max: 300, decimals: 1 },
  chestCm: { min: 20, max: 300, decimals: 1 },
  armCm: { min: 20, max: 300, decimals: 1 },
  bodyFatPct: { min: 2, max: 75, decimals: 1 },
} as const;

export type MeasurementMetricKey = keyof typeof MEASUREMENT_LIMITS;

export const measurementNoteMaxLength = 200;
