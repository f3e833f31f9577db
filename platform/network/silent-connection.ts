import { NoAnswerError } from "./no-answer";

/** So long anybody waits for an answer that the phone's own copy can stand in for. */
export const PATIENCE_MS = 6_000;
/** The same over a connection that is known to be silent. */
export const SHORT_PATIENCE_MS = 1_000;

let silent = false;
const listeners = new Set<() => void>();

/** True over a network that is there but leads nowhere: nothing has been answered since somebody waited in vain. */
export function isConnectionSilent(): boolean {
  return silent;
}

/** Any answer, a late one too, shows that the connection lives. */
export function noteAnswer(): void {
  if (!silent) return;
  silent = false;
  for (const listener of [...listeners]) listener();
}

/** Hears when a silent connection answers again. */
export function subscribeAnswered(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Gives up the waiting, not the request. */
export async function answeredSoon<Answer>(request: Promise<Answer>): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_answer, reject) => {
    const giveUp = () => {
      silent = true;
      reject(new NoAnswerError("The answer takes too long"));
    };
    timer = setTimeout(giveUp, silent ? SHORT_PATIENCE_MS : PATIENCE_MS);
  });
  return Promise.race([request, tooLate]).finally(() => clearTimeout(timer));
}
