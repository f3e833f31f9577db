/** Whether requests carry the session cookie in a header of their own. A browser keeps the cookie itself. */
export const sendsCookieHeader = true;

/** The platform's HTTP client: no credentials of its own, and an answer that redirects fails the request. */
export function sendHttp(url: string, init: RequestInit): Promise<Response> {
  return fetch(url, { ...init, credentials: "omit", redirect: "error" });
}
