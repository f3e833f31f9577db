import { Refusal } from "@/server/store/refusal";

type Issue = { message: string; path?: readonly (PropertyKey | { key: unknown })[] };

/** The validator's own message, which speaks to programmers; a record that has a sentence for the fault gives that instead. */
const TECHNICAL = /^Invalid [^:]+: (Expected|Received) /;

/** Refuses what a caller sent with a sentence for people; the message tells programmers the rest. */
export function inputFault([issue]: readonly Issue[]): Refusal {
  const keys = (issue?.path ?? []).map((segment) => String(typeof segment === "object" ? segment.key : segment));
  const message = issue?.message ?? "invalid input";
  const field = keys.findLast((key) => !/^\d+$/.test(key));
  const reason = !TECHNICAL.test(message) ? sentenceOf(message) : field ? `Check the ${wordsOf(field)}.` : "These values do not fit together.";
  return new Refusal(400, reason, keys.length > 0 ? `${keys.join(".")}: ${message}` : message);
}

function sentenceOf(message: string): string {
  return `${message.charAt(0).toUpperCase()}${message.slice(1)}${/[.!?]$/.test(message) ? "" : "."}`;
}

/** "amountMinor" is the amount: the forms look for the field's name in words. */
function wordsOf(field: string): string {
  return field
    .replace(/([A-Z])/g, " $1")
    .toLowerCase()
    .replace(/ (minor|ids?)$/, "")
    .replace(/ on$/, " date")
    .replace(/ at$/, " time");
}
