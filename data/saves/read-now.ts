import { isUnanswered } from "@/api/read-failure";
import { getStaffShift } from "@/api/session-epoch";
import { NoAnswerError } from "@/platform/network/no-answer";
import { withTimeout } from "./write-attempts";

/** Answers over a slow network take a while. Money must have gone out before its form gives it up, and the look is part of that time. */
const LONGEST_LOOK_MS = 25_000;

/**
 * Something as it is right before a save that carries no version, so that nobody's change is overwritten unseen. Null without an answer:
 * what would set every value must not go out then. Where the server refuses it, what is `known` stands in: the save itself then tells
 * why. Fails once whoever asked has signed out: the save would go out under the next one's name.
 */
export async function readNow<Data>(read: () => Promise<Data>, known: Data | null = null): Promise<Data | null> {
  const shift = getStaffShift();
  const newest = await withTimeout(read(), LONGEST_LOOK_MS).catch((error: unknown) => (isUnanswered(error) ? null : known));
  if (shift !== getStaffShift()) throw new NoAnswerError("Whoever asked has signed out");
  return newest;
}
