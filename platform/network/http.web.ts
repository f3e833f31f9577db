import { sendRequest } from "./send-request";

/** As in `http.ts`; the browser itself keeps the session cookie, which no script can read, and adds it here. */
export function sendHttp(request: string | URL | Request, init: RequestInit = {}): Promise<Response> {
  return sendRequest(request, { ...init, credentials: "include" });
}
