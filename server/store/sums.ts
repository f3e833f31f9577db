/** Adds up what each row counts for; an unknown amount counts for nothing. */
export function sumOf<Row>(rows: readonly Row[], amountOf: (row: Row) => number | null): number {
  return rows.reduce((sum, row) => sum + (amountOf(row) ?? 0), 0);
}

export function totalOf(rows: readonly { amountMinor: number }[]): number {
  return sumOf(rows, ({ amountMinor }) => amountMinor);
}
