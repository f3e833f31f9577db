/** How a date or a time is written; capitals other than T stand for digits. */
export type DateForm = "YYYY-MM-DD" | "HH:MM" | "YYYY-MM-DD HH:MM" | "YYYY-MM-DDTHH:MM";

/**
 * The number pads of phones have neither "-" nor ":", so these come by themselves: with the digits typed at the end, and at once in a
 * text that has all its digits. What is deleted, or changed in the middle, otherwise stays as it is, and so does what is written differently.
 */
export function withDateSeparators(typed: string, before: string, form: DateForm): string {
  const [digits, digitsBefore] = [digitsOf(typed), digitsOf(before)];
  if (digits === digitsBefore && typed.length < before.length) return typed;
  const hasAll = digits.length === form.replace(/[^YMDH]/g, "").length;
  // 930 is a time too.
  const goesOn = form !== "HH:MM" && digits.startsWith(digitsBefore);
  return hasAll || goesOn ? written(typed, form) : typed;
}

function written(typed: string, form: DateForm): string {
  let text = "";
  let rest = typed;
  for (const place of form) {
    if (!/[YMDH]/.test(place)) {
      text += place;
      rest = rest.replace(/^\D+/, "");
    } else if (/^\d/.test(rest)) {
      text += rest.charAt(0);
      rest = rest.slice(1);
    } else break;
  }
  return rest ? typed : text;
}

const digitsOf = (text: string) => text.replace(/\D/g, "");
