import { answerLimit } from "./answer-limit";
import { throwNoAnswer } from "./no-answer";

/** The platform's HTTP client: it adds no credentials of its own, and an answer that redirects fails the request. */
export function sendHttp(request: string | URL | Request, init: RequestInit = {}): Promise<Response> {
  return fetch(request, { ...init, signal: init.signal ?? answerLimit(request, init), credentials: "omit", redirect: "error" }).catch(throwNoAnswer);
}
