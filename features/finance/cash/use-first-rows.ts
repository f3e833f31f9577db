import { useDeferredValue } from "react";

/** More than fill the sheet. */
const FIRST_ROWS = 12;

/** The first rows at once; all of them follow without holding up the sheet that opens. */
export function useFirstRows<Row>(rows: readonly Row[]): readonly Row[] {
  return useDeferredValue(rows, rows.slice(0, FIRST_ROWS));
}
