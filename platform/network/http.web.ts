import { sendRequest } from "./send-request";

/** As in `http.ts`; the browser itself keeps the session cookie, which no script can read, and adds it here. */
export function sendHttp(request: string | URL | Request, init: RequestInit = {}): Promise<Response> {
  // What a page sends as it is left would else be cut off with it. Only short bodies may go so, and nobody sends a photo then.
  const isLeft = globalThis.document?.visibilityState === "hidden";
  return sendRequest(request, { keepalive: isLeft, ...init, credentials: "include" });
}
