import { getStaffShift } from "@/api/session-epoch";
import { NoAnswerError } from "@/platform/network/no-answer";
import { withTimeout } from "./write-attempts";

const LONGEST_LOOK_MS = 5000;

/**
 * Something as it is right before a save that carries no version, so that nobody's change is overwritten unseen. Null when it
 * cannot be heard soon: the save itself then tells why. Fails once whoever asked has signed out: the save would go out under the next
 * one's name.
 */
export async function readNow<Data>(read: () => Promise<Data>): Promise<Data | null> {
  const shift = getStaffShift();
  const newest = await withTimeout(read(), LONGEST_LOOK_MS).catch(() => null);
  if (shift !== getStaffShift()) throw new NoAnswerError("Whoever asked has signed out");
  return newest;
}
