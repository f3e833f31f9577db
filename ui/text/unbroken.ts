const BLANK_WITHOUT_BREAK = "\u00a0";
const NO_BREAK = "\u2060";

/** For drawing only: no line ends within a date or a time, between a figure and its unit, or between the sign and the currency of an amount in a sentence. */
export function unbroken(text: string): string {
  return text
    .replace(/\d [A-Z][a-z]{2} \d{4}|\d (?:[ap]m|min|cm|kg)\b/g, (whole) => whole.replaceAll(" ", BLANK_WITHOUT_BREAK))
    .replace(/([ (][+−-])(?=[^\s\d])/g, `$1${NO_BREAK}`);
}
