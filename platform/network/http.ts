import { sendRequest } from "./send-request";

/** The platform's HTTP client: it adds no credentials of its own. */
export function sendHttp(request: string | URL | Request, init: RequestInit = {}): Promise<Response> {
  return sendRequest(request, { ...init, credentials: "omit" });
}
