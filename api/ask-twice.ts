import { ANSWER_LIMIT_MS } from "@/platform/network/answer-limit";
import { readNetworkState } from "@/platform/network/network-state";

const PAUSE_MS = 500;

/** Not from a read that was lost twice until one is answered: an outage costs no flood. */
let mayAskTwice = true;

/**
 * Asks once more for a read that got lost. A screen sends many at once, and over a weak network one of them is lost now and then: half
 * a second later nobody has noticed.
 */
export async function askTwice(ask: () => Promise<Response>): Promise<Response> {
  const askedAt = performance.now();
  const first = ask();
  const isAnswered = !(await isLost(first));
  if (isAnswered) mayAskTwice = true;
  if (isAnswered || !mayAskTwice || performance.now() - askedAt >= ANSWER_LIMIT_MS || (await isOffline())) return first;
  await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  const second = ask();
  mayAskTwice = !(await isLost(second));
  return second;
}

/** A fault of the server's, and its limit on requests, pass as a lost connection does. */
const isLost = (answer: Promise<Response>): Promise<boolean> =>
  answer.then(
    ({ status }) => status >= 500 || status === 429,
    () => true,
  );

const isOffline = (): Promise<boolean> =>
  readNetworkState().then(
    ({ connected, internetReachable }) => connected === false || internetReachable === false,
    () => false,
  );
