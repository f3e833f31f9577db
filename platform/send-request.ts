import { answerLimit } from "./answer-limit";
import { throwNoAnswer } from "./no-answer";
import { noteAnswer } from "./silent-connection";

/** An answer that redirects fails the request. */
export async function sendRequest(request: string | URL | Request, init: RequestInit): Promise<Response> {
  const response = await fetch(request, { ...init, signal: init.signal ?? answerLimit(), redirect: "error" }).catch(throwNoAnswer);
  noteAnswer();
  return response;
}
