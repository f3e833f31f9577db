import { withTimeout } from "./write-attempts";

const LONGEST_LOOK_MS = 5000;

/**
 * Something as it is right before a save that carries no version, so that nobody's change is overwritten unseen. Null when it
 * cannot be heard soon: the save itself then tells why.
 */
export async function readNow<Data>(read: () => Promise<Data>): Promise<Data | null> {
  try {
    return await withTimeout(read(), LONGEST_LOOK_MS);
  } catch {
    return null;
  }
}
