/** Longer than any answer takes over a slow connection. */
export const ANSWER_LIMIT_MS = 120_000;

/**
 * Ends a request whose answer does not come. Phones never give one up by themselves, and browsers late: over a connection
 * that died unnoticed a pull or a replay would wait for ever, and keep every later one from starting.
 */
export function answerLimit(): AbortSignal {
  const controller = new AbortController();
  // Never cleared, because an answer can also stop half-way.
  setTimeout(() => controller.abort(), ANSWER_LIMIT_MS);
  return controller.signal;
}
