import { isConnectionSilent } from "./silent-connection";

/** Longer than any answer takes over a slow connection. */
export const ANSWER_LIMIT_MS = 120_000;
/** For a save over a connection known to be silent: staff wait for its end, and it goes out again under its own key. */
const SILENT_SAVE_LIMIT_MS = 5_000;

/**
 * Ends a request whose answer does not come. Phones never give one up by themselves, and browsers late: over a connection
 * that died unnoticed a pull or a replay would wait for ever, and keep every later one from starting.
 */
export function answerLimit(request: string | URL | Request, init: RequestInit): AbortSignal {
  const controller = new AbortController();
  // Never cleared, because an answer can also stop half-way.
  const isRead = (init.method ?? (request instanceof Request ? request.method : "GET")) === "GET";
  setTimeout(() => controller.abort(), isConnectionSilent() && !isRead ? SILENT_SAVE_LIMIT_MS : ANSWER_LIMIT_MS);
  return controller.signal;
}
