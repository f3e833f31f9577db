import * as v from "valibot";
import { CASH_AMOUNT_MAX_MINOR } from "./cash-lists";
import { integerFrom, lowerCasedUuid, trimmedText } from "./fields";

/* Fields that the records of the cash drawer share. */

/** Moved cash: at least one minor unit. */
export const movedAmount = integerFrom(1, CASH_AMOUNT_MAX_MINOR);

/** Counted cash: an empty drawer counts as 0. */
export const countedAmount = integerFrom(0, CASH_AMOUNT_MAX_MINOR);

/** A reason, a purpose or a piece of evidence. */
export const cashNote = trimmedText(1, 500);

/** A party, an account or a place. */
export const cashReference = trimmedText(1, 200);

export const optionalNote = v.nullish(cashNote);

export const optionalId = v.nullish(lowerCasedUuid);
