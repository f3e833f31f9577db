/** Whether a record holds what a save carried; the reason of a change is no part of it. */
export function hasValues(record: object, { reason: _reason, ...values }: { reason?: string; [field: string]: unknown }): boolean {
  const held = record as Record<string, unknown>;
  return Object.entries(values).every(([field, value]) => held[field] === value);
}
