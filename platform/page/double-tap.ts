/** Within it a second tap at the same place belongs to the first, also when something else stands there by now. */
export const DOUBLE_TAP_MS = 400;
