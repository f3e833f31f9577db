import { answerLimit } from "./answer-limit";
import { throwNoAnswer } from "./no-answer";
import { noteAnswer } from "./silent-connection";

/** An answer that redirects fails the request. None is kept on disk, where a gym's records would lie unencrypted. */
export async function sendRequest(request: string | URL | Request, init: RequestInit): Promise<Response> {
  const headers = new Headers(init.headers ?? (request instanceof Request ? request.headers : undefined));
  // Browsers heed the option, Android the header; on iOS the application has no such cache.
  headers.set("cache-control", "no-store");
  const options: RequestInit = { ...init, headers, cache: "no-store", signal: init.signal ?? answerLimit(), redirect: "error" };
  const response = await fetch(request, options).catch(throwNoAnswer);
  noteAnswer();
  return response;
}
