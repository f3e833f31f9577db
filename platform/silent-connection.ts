import { NoAnswerError } from "./no-answer";

/** So long anybody waits for an answer that the phone's own copy can stand in for. */
export const PATIENCE_MS = 6_000;
/** The same over a connection that is known to be silent. */
export const SHORT_PATIENCE_MS = 1_000;

let silent = false;

/** True over a network that is there but leads nowhere: the last answer that somebody waited for has not come yet. */
export function isConnectionSilent(): boolean {
  return silent;
}

/** Gives up the waiting, not the request: its late answer tells that the connection lives. */
export function answeredSoon<Answer>(request: Promise<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const giveUp = () => {
      silent = true;
      reject(new NoAnswerError("The answer takes too long"));
    };
    const timer = setTimeout(giveUp, silent ? SHORT_PATIENCE_MS : PATIENCE_MS);
    request
      .then(
        (answer) => {
          silent = false;
          resolve(answer);
        },
        (failure) => {
          // A refusal is an answer too.
          if (!(failure instanceof NoAnswerError)) silent = false;
          reject(failure);
        },
      )
      .finally(() => clearTimeout(timer));
  });
}
