import { answerLimit } from "./answer-limit";
import { throwNoAnswer } from "./no-answer";

/** As in `http.ts`; the browser itself keeps the session cookie, which no script can read, and adds it here. */
export function sendHttp(request: string | URL | Request, init: RequestInit = {}): Promise<Response> {
  return fetch(request, { ...init, signal: init.signal ?? answerLimit(request, init), credentials: "include", redirect: "error" }).catch(throwNoAnswer);
}
