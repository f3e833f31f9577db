/** Longer than any answer takes over a slow connection. */
export const ANSWER_LIMIT_MS = 120_000;
/** Nobody can sign in again before a sign-out has ended. The request ends with it: a late answer would take the next session's cookie. */
export const SIGN_OUT_LIMIT_MS = 10_000;
/** Whoever signs in can do nothing before it is known who is there; what takes longer is asked again over another connection. */
export const SESSION_LIMIT_MS = 15_000;

/**
 * Ends a request whose answer does not come. Phones never give one up by themselves, and browsers late: over a connection
 * that died unnoticed a pull or a replay would wait for ever, and keep every later one from starting.
 */
export function answerLimit(limitMs: number = ANSWER_LIMIT_MS): AbortSignal {
  const controller = new AbortController();
  // Never cleared, because an answer can also stop half-way. Under Node it keeps no process running.
  const timer: unknown = setTimeout(() => controller.abort(), limitMs);
  (timer as { unref?: () => void }).unref?.();
  return controller.signal;
}
