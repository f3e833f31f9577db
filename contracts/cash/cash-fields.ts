import * as v from "valibot";
import { lowerCasedUuid, trimmedText } from "@/contracts/fields/fields";

/* Fields that the records of the cash drawer share. */

/** A reason, a purpose or a piece of evidence. */
export const cashNote = trimmedText(1, 500);

/** A party, an account or a place. */
export const cashReference = trimmedText(1, 200);

export const optionalNote = v.nullish(cashNote);

export const optionalId = v.nullish(lowerCasedUuid);
