/*
 * Checks withDateSeparators in two ways: key by key, as a number pad sends them, and with a whole
 * text pasted at once. The first table runs through afterKeys, which feeds each result back in as
 * the text before the next key, so a wrong sign at one step carries into the later ones. The
 * second calls the function directly, with the pasted text and the one it replaces.
 */
import { type DateForm, withDateSeparators } from "./date-separators";

/** Types on a number pad: a digit goes in at the cursor, "<" deletes what stands before it. */
function afterKeys(form: DateForm, keys: string, start = "", fromEnd = 0): string {
  let text = start;
  for (const key of keys) {
    // Counted from the end, so the cursor keeps its place when a sign is added in front of it:
    // with fromEnd 3 in "2026-11-19" it stands at 7, right behind the month.
    const cursor = text.length - fromEnd;
    const typed = key === "<" ? text.slice(0, cursor - 1) + text.slice(cursor) : text.slice(0, cursor) + key + text.slice(cursor);
    text = withDateSeparators(typed, text, form);
  }
  return text;
}

// In the row with "<<<05" the hyphen goes first and stays away, as the digits are the same and the
// text is shorter. Two more deletions leave 2026-19, and the eighth digit, in 2026-0519, brings
// the hyphen back.
test.each<{ rule: string; form: DateForm; keys: string; start?: string; fromEnd?: number; shown: string }>([
  { rule: "a date needs digits alone", form: "YYYY-MM-DD", keys: "20261119", shown: "2026-11-19" },
  { rule: "the sign stands there before anybody looks for it", form: "YYYY-MM-DD", keys: "2026", shown: "2026-" },
  { rule: "typed signs are not doubled", form: "YYYY-MM-DD", keys: "2026-11-19", shown: "2026-11-19" },
  { rule: "a date written differently is the form's to refuse", form: "YYYY-MM-DD", keys: "31-03-2026", shown: "31-03-2026" },
  { rule: "as is one without its zeros", form: "YYYY-MM-DD", keys: "2026-1-5", shown: "2026-1-5" },
  { rule: "deleting goes back over the signs", form: "YYYY-MM-DD", keys: "<<<<<<<7", start: "2026-11-19", shown: "2027-" },
  { rule: "a month is changed in its place", form: "YYYY-MM-DD", keys: "<2", start: "2026-11-19", fromEnd: 3, shown: "2026-12-19" },
  { rule: "with the sign behind it, which comes back", form: "YYYY-MM-DD", keys: "<<<05", start: "2026-11-19", fromEnd: 2, shown: "2026-05-19" },
  { rule: "a time gets its colon", form: "HH:MM", keys: "1430", shown: "14:30" },
  { rule: "a time of three digits is left to the form", form: "HH:MM", keys: "930", shown: "930" },
  { rule: "date and time go on in one field", form: "YYYY-MM-DD HH:MM", keys: "202611161430", shown: "2026-11-16 14:30" },
  { rule: "whichever sign stands between them", form: "YYYY-MM-DDTHH:MM", keys: "202611200930", shown: "2026-11-20T09:30" },
])("$rule", ({ form, keys, start, fromEnd, shown }) => expect(afterKeys(form, keys, start, fromEnd)).toBe(shown));

// The instant counts as typed on, since the text before it is empty, but the form ends at the
// minutes: ":00Z" is left over, so the paste comes back unchanged.
test.each<{ rule: string; pasted: string; before: string; form: DateForm; shown: string }>([
  { rule: "pasted digits become a date", pasted: "20261205", before: "2026-11-19", form: "YYYY-MM-DD", shown: "2026-12-05" },
  { rule: "so does a date with other signs", pasted: "2026/12/05", before: "", form: "YYYY-MM-DD", shown: "2026-12-05" },
  { rule: "an instant stays whole", pasted: "2026-11-16T14:30:00Z", before: "", form: "YYYY-MM-DD HH:MM", shown: "2026-11-16T14:30:00Z" },
])("$rule", ({ pasted, before, form, shown }) => expect(withDateSeparators(pasted, before, form)).toBe(shown));
