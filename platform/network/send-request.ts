import { ANSWER_LIMIT_MS, answerLimit } from "./answer-limit";
import { throwNoAnswer } from "./no-answer";
import { isConnectionSilent } from "./silent-connection";

/** Over a silent connection. A read keeps its time: a late answer is still of use, and tells that the connection lives. */
export const SILENT_SAVE_LIMIT_MS = 30_000;

/** An answer that redirects fails the request. None is kept on disk, where a gym's records would lie unencrypted. */
export async function sendRequest(request: string | URL | Request, init: RequestInit): Promise<Response> {
  const headers = new Headers(init.headers ?? (request instanceof Request ? request.headers : undefined));
  // Browsers heed the option, Android the header; on iOS the application has no such cache.
  headers.set("cache-control", "no-store");
  const isRead = (init.method ?? (request instanceof Request ? request.method : "GET")) === "GET";
  const limit = isConnectionSilent() && !isRead ? SILENT_SAVE_LIMIT_MS : ANSWER_LIMIT_MS;
  const options: RequestInit = { ...init, headers, cache: "no-store", signal: init.signal ?? answerLimit(limit), redirect: "error" };
  return fetch(request, options).catch(throwNoAnswer);
}
